using System.Diagnostics;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Kestrine.Model.Rpc;
using Kestrine.Online.Gateway;
using Quillon.Base.Logging;

namespace Bench;

/// <summary>A message and its answer, 400 bytes each, on the loopback with TLS: through the gateway's client, and through a bare stream.</summary>
static class OnlineBench
{
    const int Calls = 5000, Rounds = 7, Length = 400;

    public static void Run(string[] options)
    {
        Logger.Init([]);
        Quillon.Base.Logging.Channels.VantorLogger.Init();
        using var certificate = MakeTrusted();
        var port = Listen(certificate);
        var bare = Measure(BareStream(port));
        using QLNetwork network = new(new(), post: static action => action());
        network.Connect(new("localhost", port) { useSsl = true });
        var gateway = Measure(() => Ask(network));
        Console.WriteLine($"a bare stream: {bare.Microseconds:F0} µs, {bare.Bytes:N0} bytes allocated on both ends");
        Console.WriteLine($"the gateway's client: {gateway.Microseconds:F0} µs, {gateway.Bytes:N0} bytes; "
            + $"{gateway.Microseconds / bare.Microseconds:F1} times as long");
    }

    /// <summary>The best round: others may want the processor.</summary>
    static (double Microseconds, long Bytes) Measure(Func<Task> ask)
    {
        var best = (Microseconds: double.MaxValue, Bytes: 0L);
        for (var round = 0; round < Rounds; round++)
        {
            var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes(true));
            Task.Run(async () =>
            {
                for (var i = 0; i < Calls; i++) await ask();
            }).Wait();
            var time = Stopwatch.GetElapsedTime(start).TotalMicroseconds / Calls;
            if (time < best.Microseconds) best = (time, (GC.GetTotalAllocatedBytes(true) - bytes) / Calls);
        }
        return best;
    }

    static Func<Task> BareStream(int port)
    {
        var client = new TcpClient("localhost", port) { NoDelay = true };
        var stream = new SslStream(client.GetStream());
        stream.AuthenticateAsClient("localhost", null, SslProtocols.Tls12, false);
        var frame = Frames.Write(new ClientServerMessageHeader { service = "s", tokenid = "t" }, new byte[Length]);
        var answer = new byte[Frames.Write(new ServerClientMessageHeader { tokenid = "t" }, new byte[Length]).Length];
        return async () =>
        {
            await stream.WriteAsync(frame);
            await stream.ReadExactlyAsync(answer);
        };
    }

    static Task Ask(QLNetwork network)
    {
        var answer = new Answer();
        network.Send(new() { service = "s" }, new byte[Length], answer);
        return answer.Task;
    }

    sealed class Answer() : TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously), INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response) => SetResult();
        public void OnCancelled(NetworkCallCancelledReason reason) => SetException(new IOException($"{reason}"));
    }

    /// <summary>Gives every message back.</summary>
    static int Listen(X509Certificate2 certificate)
    {
        var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        _ = Task.Run(async () =>
        {
            while (true) _ = Serve(await listener.AcceptTcpClientAsync(), certificate);
        });
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    static async Task Serve(TcpClient client, X509Certificate2 certificate)
    {
        client.NoDelay = true;
        await using var stream = new SslStream(client.GetStream());
        await stream.AuthenticateAsServerAsync(certificate);
        for (var length = new byte[4]; ;)
        {
            var (header, payload) = Frames.Split<ClientServerMessageHeader>(await Frames.Read(stream, length));
            await stream.WriteAsync(Frames.Write(new ServerClientMessageHeader { tokenid = header.tokenid }, payload));
        }
    }

    [DllImport("libc")]
    static extern int setenv(string name, string value, int overwrite);

    static X509Certificate2 MakeTrusted()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        var certificate = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        var file = Path.Combine(Path.GetTempPath(), $"kestrine-bench-{Environment.ProcessId}.pem");
        File.WriteAllText(file, certificate.ExportCertificatePem());
        AppDomain.CurrentDomain.ProcessExit += (_, _) => File.Delete(file);
        // This process trusts it, and no other. The crypto library doesn't see what .NET sets.
        _ = setenv("SSL_CERT_FILE", file, 1);
        return certificate;
    }
}
