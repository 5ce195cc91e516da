#include "platform/ui/Net.h"

#include "platform/core/File.h"
#include "platform/core/NewFile.h"
#include "platform/ui/Native.h"

#include <QCryptographicHash>
#include <QHostAddress>
#include <QNetworkAccessManager>
#include <QNetworkReply>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>
#include <QTimer>

#include <atomic>

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>

std::string HostOf(const std::string& url)
{
    return FromQt(QUrl(ToQt(url)).host(QUrl::FullyEncoded));
}

std::string Sha256Of(std::string_view bytes)
{
    const auto data = QByteArray::fromRawData(bytes.data(), qsizetype(bytes.size()));
    return QCryptographicHash::hash(data, QCryptographicHash::Sha256).toHex().toStdString();
}

struct Download::Native {
    QNetworkAccessManager manager;
    QObject ear; // hears the answer, until it is disconnected
    QPointer<QNetworkReply> reply;
    NewFile file;
    std::int64_t limit = 0, written = 0;
    QCryptographicHash hash{QCryptographicHash::Sha256};
    std::optional<std::string> expected;
    std::atomic<State> state = State::Idle;
    std::atomic<int> percent = -1;
    std::string error, source;

    void Fail(const std::string& why)
    {
        error = why;
        state = State::Failed;
        End();
    }

    void End()
    {
        if (QNetworkReply* const old = reply) {
            reply = nullptr;
            QObject::disconnect(old, nullptr, &ear, nullptr);
            old->abort();
            old->deleteLater();
        }
        file.Discard();
    }

    void Take()
    {
        const QByteArray bytes = reply->readAll();
        written += bytes.size();
        if (written > limit)
            return Fail("The file is larger than expected.");
        // An answer that only reports an error is no part of the file.
        if (reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt() != 200)
            return;
        hash.addData(bytes);
        if (!file.Write({bytes.data(), std::size_t(bytes.size())}))
            return Fail(LastFileError());
    }

    void Finish()
    {
        const int status = reply->attribute(QNetworkRequest::HttpStatusCodeAttribute).toInt();
        if (reply->error() != QNetworkReply::NoError)
            return Fail(FromQt(reply->errorString()));
        if (status != 200)
            return Fail("The server answered with status " + std::to_string(status) + ".");
        Take();
        if (state != State::Running)
            return;
        if (expected && hash.result().toHex() != QByteArray::fromStdString(*expected).toLower())
            return Fail("The file is not the one that was published.");
        if (!file.Commit())
            return Fail(LastFileError());
        source = FromQt(reply->url().toString(QUrl::FullyEncoded));
        percent = 100;
        state = State::Done;
        End();
    }
};

Download::Download() : m_native(std::make_unique<Native>()) {}
Download::~Download()
{
    m_native->End();
}

void Download::Start(const std::string& url, const std::string& path, std::int64_t limit,
                     std::optional<std::string> sha256)
{
    Native& n = *m_native;
    n.End();
    n.limit = limit;
    n.written = 0;
    n.hash.reset();
    n.expected = std::move(sha256);
    n.percent = -1;
    n.error.clear();
    n.state = State::Running;
    const QUrl from(ToQt(url));
    if (from.scheme() != "https")
        return n.Fail("Only files from an https address are loaded.");
    if (!n.file.Open(path))
        return n.Fail(LastFileError());

    QNetworkRequest request(from);
    request.setAttribute(QNetworkRequest::RedirectPolicyAttribute, QNetworkRequest::UserVerifiedRedirectPolicy);
    request.setTransferTimeout(30'000); // of silence
    QNetworkReply* const reply = n.manager.get(request);
    n.reply = reply;
    reply->setReadBufferSize(1 << 20); // a fast line must leave time to paint
    QObject::connect(reply, &QNetworkReply::redirected, &n.ear, [&n, reply](const QUrl& to) {
        if (to.scheme() == "https")
            emit reply->redirectAllowed();
        else
            n.Fail("The server leads to an address that is not secure.");
    });
    QObject::connect(reply, &QNetworkReply::readyRead, &n.ear, [&n] { n.Take(); });
    QObject::connect(reply, &QNetworkReply::downloadProgress, &n.ear, [&n](qint64 now, qint64 all) {
        n.percent = all > 0 ? int(std::min<qint64>(now * 100 / all, 99)) : -1;
    });
    QObject::connect(reply, &QNetworkReply::finished, &n.ear, [&n] { n.Finish(); });
}

void Download::Cancel()
{
    m_native->End();
    m_native->state = State::Idle;
}

Download::State Download::GetState() const
{
    return m_native->state;
}
int Download::Percent() const
{
    return m_native->percent;
}
std::string Download::Error() const
{
    return m_native->error;
}
std::string Download::Sha256() const
{
    return m_native->hash.result().toHex().toStdString();
}
std::string Download::Source() const
{
    return m_native->source;
}

// ---- Server

namespace
{
// A client whose network has vanished says nothing, and would keep its place for ever.
void NoticeSilence(int socket)
{
    constexpr int kOn = 1, kIdle = 10, kPause = 2, kTries = 5; // seconds
    setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &kOn, sizeof kOn);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &kIdle, sizeof kIdle);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPINTVL, &kPause, sizeof kPause);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPCNT, &kTries, sizeof kTries);
}

// While something is on its way the system does not ask so, and repeats it for a quarter of an hour. Its own limit for
// that (TCP_USER_TIMEOUT) would also end a client that answers, but reads slowly.
bool HasVanished(int socket)
{
    constexpr unsigned kSilence = 20'000, kUnanswered = 3; // ms, and repetitions in a row
    tcp_info line{};
    socklen_t size = sizeof line;
    return getsockopt(socket, IPPROTO_TCP, TCP_INFO, &line, &size) == 0 && line.tcpi_last_ack_recv >= kSilence &&
           line.tcpi_retransmits + unsigned(line.tcpi_probes) >= kUnanswered;
}
} // namespace

struct ServerSocket::Native {
    QTcpServer server;
    QObject ear; // hears the client, until it is disconnected
    QPointer<QTcpSocket> client;
    QTimer watch; // over the client
    std::string error;

    void Drop()
    {
        watch.stop();
        if (QTcpSocket* const old = client) {
            client = nullptr;
            QObject::disconnect(old, nullptr, &ear, nullptr);
            QObject::connect(old, &QTcpSocket::disconnected, old, &QObject::deleteLater);
            old->disconnectFromHost(); // what has been sent still goes out
            if (old->state() == QAbstractSocket::UnconnectedState)
                old->deleteLater();
            else // unless nobody reads it
                QTimer::singleShot(5000, old, &QObject::deleteLater);
        }
    }

    // A client that leaves and comes back at once may knock before its leaving has been heard.
    void HearClientOut()
    {
        constexpr int kMostReads = 4; // one that goes on talking has not left
        for (int n = 0; n < kMostReads && client && client->waitForReadyRead(0);)
            ++n;
    }
};

ServerSocket::ServerSocket() : m_native(std::make_unique<Native>())
{
    QObject::connect(&m_native->watch, &QTimer::timeout, &m_native->watch, [this] {
        if (m_native->client && HasVanished(int(m_native->client->socketDescriptor())))
            m_native->client->abort();
    });
    QTcpServer& server = m_native->server;
    QObject::connect(&server, &QTcpServer::newConnection, &server, [this] {
        while (QTcpSocket* const socket = m_native->server.nextPendingConnection()) {
            m_native->HearClientOut();
            if (m_native->client) {
                socket->abort();
                socket->deleteLater();
                continue;
            }
            m_native->client = socket;
            NoticeSilence(int(socket->socketDescriptor()));
            m_native->watch.start(1000);
            socket->setReadBufferSize(1 << 16); // one that floods us must leave time for the rest
            // A handler may drop the client or end the server: the socket goes with it, and so does the loop.
            QObject::connect(socket, &QTcpSocket::readyRead, &m_native->ear, [this, socket = QPointer(socket)] {
                char piece[1024];
                while (socket && m_native->client == socket) {
                    const qint64 count = socket->read(piece, sizeof piece);
                    if (count <= 0)
                        return;
                    if (onData)
                        onData({piece, std::size_t(count)});
                }
            });
            QObject::connect(socket, &QTcpSocket::disconnected, &m_native->ear, [this] {
                m_native->Drop();
                if (onClient)
                    onClient();
            });
            if (onClient)
                return onClient();
        }
    });
}

ServerSocket::~ServerSocket()
{
    Close();
}

bool ServerSocket::Listen(int port, const std::string& address)
{
    Close();
    const QHostAddress at(ToQt(address));
    if (port < 0 || port > 65'535 || at.isNull()) {
        m_native->error = "There is no such address.";
        return false;
    }
    const bool listens = m_native->server.listen(at, quint16(port));
    m_native->error = listens ? "" : FromQt(m_native->server.errorString());
    return listens;
}

std::string ServerSocket::Error() const
{
    return m_native->error;
}

int ServerSocket::Port() const
{
    return m_native->server.isListening() ? m_native->server.serverPort() : 0;
}

void ServerSocket::Close()
{
    m_native->Drop();
    m_native->server.close();
}

bool ServerSocket::HasClient() const
{
    return m_native->client != nullptr;
}

std::string ServerSocket::ClientName() const
{
    return m_native->client ? FromQt(m_native->client->peerAddress().toString()) : std::string();
}

bool ServerSocket::Send(std::string_view bytes)
{
    // The socket keeps what the line cannot take yet, but not for ever.
    constexpr qint64 kMostUnread = 1 << 20;
    if (m_native->client && m_native->client->bytesToWrite() > kMostUnread) {
        m_native->Drop();
        return false;
    }
    if (!m_native->client || m_native->client->write(bytes.data(), qint64(bytes.size())) != qint64(bytes.size()))
        return false;
    m_native->client->flush(); // what still waits is lost when the client closes its sending half
    return true;
}
