using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Quillon.Hosting.Performance.Writers;

namespace Quillon.Hosting.Tests;

public sealed class TcpWriterTests : IDisposable
{
    readonly TcpListener collector = new(IPAddress.Loopback, 0);

    public TcpWriterTests() => collector.Start();

    public void Dispose() => collector.Dispose();

    int Port => ((IPEndPoint)collector.LocalEndpoint).Port;

    [Fact]
    public async Task Each_report_is_sent_over_its_own_connection()
    {
        var ended = 0;
        for (var i = 0; i < 2; i++)
        {
            var sending = TcpWriterUtils.SendMessageAsync(
                [(byte)('a' + i), (byte)'\n'], "localhost", Port, () => Interlocked.Increment(ref ended));
            using var connection = await collector.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
            using StreamReader reader = new(connection.GetStream());
            Assert.Equal(i == 0 ? "a\n" : "b\n", await reader.ReadToEndAsync(TestContext.Current.CancellationToken));
            await sending;
        }
        Assert.Equal(2, ended);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public async Task A_report_that_cannot_be_sent_is_dropped_without_an_exception(bool refuses)
    {
        var port = refuses ? Port : -5;
        collector.Stop();
        var ended = 0;
        await TcpWriterUtils.SendMessageAsync([1], "localhost", port, () => ended++);
        Assert.Equal(1, ended);
    }

    [Fact]
    public async Task A_server_with_an_untrusted_certificate_gets_no_report()
    {
        using var key = RSA.Create(2048);
        using var made = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1)
            .CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        using var certificate = X509CertificateLoader.LoadPkcs12(made.Export(X509ContentType.Pkcs12), null);
        using TcpClient client = new();
        var connecting = client.ConnectAsync(IPAddress.Loopback, Port, TestContext.Current.CancellationToken);
        using var connection = await collector.AcceptTcpClientAsync(TestContext.Current.CancellationToken);
        await connecting;
        await using SslStream served = new(connection.GetStream());
        var serving = served.AuthenticateAsServerAsync(certificate);

        TcpWriterUtils.Message report = new([1], "localhost", -1, null);
        Assert.True(report.SendWithSSL);
        Assert.Null(await TcpWriterUtils.GetStreamAsync(client, report));
        await Record.ExceptionAsync(() => serving);
    }
}
