#pragma once

#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509v3.h>

#include <csignal>
#include <map>
#include <mutex>
#include <string>
#include <thread>
#include <vector>

#include <arpa/inet.h>
#include <sys/socket.h>
#include <unistd.h>

// A server on the loopback address, with a certificate that is made for it alone.
class HttpsServer
{
public:
    struct Answer {
        std::string bytes;    // with the head
        bool endless = false; // more follows as long as somebody listens
    };
    static Answer File(const std::string& body, std::size_t missing = 0)
    {
        return {"HTTP/1.1 200 OK\r\nConnection: close\r\nContent-Length: " + std::to_string(body.size() + missing) +
                "\r\n\r\n" + body};
    }
    static Answer LeadTo(const std::string& url)
    {
        return {"HTTP/1.1 302 Found\r\nConnection: close\r\nLocation: " + url + "\r\nContent-Length: 0\r\n\r\n"};
    }
    static Answer Endless(int status = 200)
    {
        return {"HTTP/1.1 " + std::to_string(status) + " So\r\nConnection: close\r\n\r\n", true};
    }

    // The address that the certificate is for.
    explicit HttpsServer(const std::string& certified = "127.0.0.1")
    {
        std::signal(SIGPIPE, SIG_IGN);
        MakeCertificate(certified);
        sockaddr_in at{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof at;
        if (bind(m_socket, reinterpret_cast<sockaddr*>(&at), size) != 0 || listen(m_socket, 5) != 0)
            std::abort();
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&at), &size);
        m_port = ntohs(at.sin_port);
        m_thread = std::jthread([this](std::stop_token stop) {
            for (int client; (client = accept(m_socket, nullptr, nullptr)) >= 0; close(client))
                Serve(client, stop);
        });
    }
    ~HttpsServer()
    {
        m_thread.request_stop();
        shutdown(m_socket, SHUT_RDWR);
        m_thread.join();
        close(m_socket);
        SSL_CTX_free(m_context);
    }

    std::string Address() const { return "https://127.0.0.1:" + std::to_string(m_port); }
    const std::string& Certificate() const { return m_certificate; }
    void Offer(const std::string& path, Answer answer)
    {
        const std::lock_guard guard(m_lock);
        m_answers[path] = std::move(answer);
    }
    std::vector<std::string> Asked() // paths
    {
        const std::lock_guard guard(m_lock);
        return m_asked;
    }

private:
    void MakeCertificate(const std::string& certified)
    {
        EVP_PKEY* const key = EVP_EC_gen("P-256");
        X509* const certificate = X509_new();
        X509_set_version(certificate, X509_VERSION_3);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, key);
        X509_NAME* const name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("test"), -1, -1, 0);
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION* const address =
            X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, ("IP:" + certified).c_str());
        X509_add_ext(certificate, address, -1);
        X509_sign(certificate, key, EVP_sha256());
        SSL_CTX_use_certificate(m_context, certificate);
        SSL_CTX_use_PrivateKey(m_context, key);

        BIO* const text = BIO_new(BIO_s_mem());
        PEM_write_bio_X509(text, certificate);
        char* bytes = nullptr;
        const long count = BIO_get_mem_data(text, &bytes);
        m_certificate.assign(bytes, std::size_t(count));
        BIO_free(text);
        X509_EXTENSION_free(address);
        X509_free(certificate);
        EVP_PKEY_free(key);
    }

    void Serve(int client, const std::stop_token& stop)
    {
        const timeval patience{10, 0};
        for (const int way : {SO_RCVTIMEO, SO_SNDTIMEO})
            setsockopt(client, SOL_SOCKET, way, &patience, sizeof patience);
        SSL* const line = SSL_new(m_context);
        SSL_set_fd(line, client);
        char head[4096];
        if (const int count = SSL_accept(line) == 1 ? SSL_read(line, head, sizeof head) : 0; count > 4) {
            const std::string request(head, std::size_t(count)); // "GET /path HTTP/1.1"
            const Answer answer = AnswerTo(request.substr(4, request.find(' ', 4) - 4));
            SSL_write(line, answer.bytes.data(), int(answer.bytes.size()));
            const std::string more(1000, 'x');
            while (answer.endless && !stop.stop_requested() && SSL_write(line, more.data(), int(more.size())) > 0)
                usleep(1000);
            SSL_shutdown(line);
        }
        SSL_free(line);
    }

    Answer AnswerTo(const std::string& path)
    {
        const std::lock_guard guard(m_lock);
        m_asked.push_back(path);
        const auto found = m_answers.find(path);
        return found != m_answers.end()
                   ? found->second
                   : Answer{"HTTP/1.1 404 Not Found\r\nConnection: close\r\nContent-Length: 3\r\n\r\nabc"};
    }

    SSL_CTX* m_context = SSL_CTX_new(TLS_server_method());
    std::string m_certificate;
    int m_socket = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    int m_port = 0;
    std::mutex m_lock;
    std::map<std::string, Answer> m_answers;
    std::vector<std::string> m_asked;
    std::jthread m_thread;
};

// The example of the standard: the SHA-256 of "abc".
inline const std::string kHashOfAbc = "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad";
