/*
 * Compares the gateway's client with a bare TLS stream, then measures whole game sessions with and
 * without a server. For the first part, Listen starts an echo server in this process, MakeTrusted
 * provides its certificate, and Measure times calls through either BareStream or Ask. For the
 * second, Begin starts an engine, opens a session, optionally sends requests and commands to a
 * peer process, and shuts the engine down again. Each kind of session runs twice, and only the
 * second result is printed.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Security;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Authentication;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Kestrine.Game.Alone;
using Kestrine.Game.App;
using Kestrine.Game.Commands;
using Kestrine.Game.Server;
using Kestrine.Model.Commands;
using Kestrine.Model.Rpc;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;
using Kestrine.Rules.Execution;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Quillon.Base.Logging;
using Quillon.Framework.Bindory;
using Vantor;
using Vantor.Platforms;
using Config = Kestrine.Game.Configuration.Config;

namespace Bench;

/// <summary>
/// Measures a message and its answer, 400 bytes each, on the loopback with TLS: through the gateway's client, and through a bare stream.
/// </summary>
static class OnlineBench
{
    /// <summary>
    /// Each measurement makes 7 rounds of 5,000 calls, and each call carries 400 bytes of payload
    /// in both directions, not counting headers.
    /// </summary>
    const int Calls = 5000, Rounds = 7, Length = 400;

    public static void Run(string[] options)
    {
        Logger.Init([]);
        Quillon.Base.Logging.Channels.VantorLogger.Init();
        // This comes before either client connects, so the variable that names the trusted
        // certificate is already set when they check the server.
        using var certificate = MakeTrusted();
        var port = Listen(certificate);
        var bare = Measure(BareStream(port));
        using QLNetwork network = new(new(), post: static action => action());
        // The network's post function runs an action at once on the calling thread, so nothing
        // that it posts has to wait for a frame loop, which this part doesn't have.
        network.Connect(new("localhost", port) { useSsl = true });
        var gateway = Measure(() => Ask(network));
        Console.WriteLine($"a bare stream: {bare.Microseconds:F0} µs, {bare.Bytes:N0} bytes allocated on both ends");
        Console.WriteLine($"the gateway's client: {gateway.Microseconds:F0} µs, {gateway.Bytes:N0} bytes; "
            + $"{gateway.Microseconds / bare.Microseconds:F1} times as long");
        network.Disconnect();

        // A first session without a server, and a first one with a server, are warm-ups for the JIT.
        Begin(null);
        var alone = Begin(null);
        using PeerProcess peer = new(moreOptions: "--debug");
        Begin(peer);
        var served = Begin(peer);
        Console.WriteLine($"a session begins in {alone.Seconds * 1000:F0} ms alone, in {served.Seconds * 1000:F0} ms at a server");
        Console.WriteLine($"memory: {alone.Megabytes:F1} MB alone, {served.Megabytes:F1} MB at a server");
        Console.WriteLine($"an answer is there after {served.AnswerMilliseconds:F0} ms; {served.CommandsPerSecond:F0} commands a second");
        Console.WriteLine(
            $"the main thread allocates {alone.BytesPerFrame:F1} bytes a frame alone, {served.BytesPerFrame:F1} with a live connection");
    }

    /// <summary>
    /// A session without a peer leaves AnswerMilliseconds and CommandsPerSecond at zero, since no
    /// questions or commands are sent.
    /// </summary>
    sealed record Game(double Seconds, double Megabytes, double AnswerMilliseconds, double CommandsPerSecond, double BytesPerFrame);

    /// <summary>
    /// Measures a session of the game without a window, at sixty frames per second. Without a peer, the session uses no server.
    /// </summary>
    static Game Begin(PeerProcess? peer)
    {
        MorvicEnvironment.IsDebug = true;
        using HeadlessPlatform platform = new(1080, 1920);
        Engine.Start(platform);
        // The services are chosen before GameStart.Begin runs, because the session starts with
        // whatever is set here.
        GameStart.Services = peer is null ? new LocalServices() : ServerServices.TryUse($"127.0.0.1:{peer.Port}")!;
        DiContainer? session = null;
        var start = Stopwatch.GetTimestamp();
        Routine.Start(GameStart.Begin(begun => session = begun));
        RunUntil(() => session is not null);
        var seconds = Stopwatch.GetElapsedTime(start).TotalSeconds;
        // Passing true forces a collection first, so this counts managed objects that are still in
        // use rather than garbage from the start. Native memory isn't included.
        var megabytes = GC.GetTotalMemory(true) / 1048576.0;
        var client = session!.Resolve<MorvicGameClient>()!;
        double answer = 0, commands = 0;
        if (peer is not null)
        {
            var connection = SceneObject.FindAll<RpcServices>()[^1];
            // Enough cheat commands for the JIT to optimise the server's rules before the second run.
            const int questions = 10, cheats = 3000;
            for (var i = 0; i < questions; i++)
            {
                var isAnswered = false;
                // Questions are asked one after another, and each adds a tenth of its time, so the
                // sum is the mean. RunUntil looks for the answer only once per frame and sleeps 16
                // ms in between, so that waiting is part of the result.
                start = Stopwatch.GetTimestamp();
                client.Request(new GetPublicProfile_MorvicRpcReq(Config.Root) { clide = "nobody" }, _ => isAnswered = true);
                RunUntil(() => isAnswered);
                answer += Stopwatch.GetElapsedTime(start).TotalMilliseconds / questions;
            }
            // The clock covers queueing the commands, flushing them and waiting until no request
            // is left in the connection's queue. If that takes 1.5 seconds, the 3,000 commands
            // give 2,000 a second.
            start = Stopwatch.GetTimestamp();
            for (var i = 0; i < cheats; i++) client.Execute(new Cheat_MorvicAudit(Config.Root)
            {
                cheat = CheatType.Currency, value1 = 1, longvalue1 = Config.GameConfig.CommonCurrencies.HardCurrency!.id,
            });
            connection.GetService<WriteAccessGameService>()!.Flush();
            RunUntil(() => connection.NumberOfRequestsInQueue == 0);
            commands = cheats / Stopwatch.GetElapsedTime(start).TotalSeconds;
        }
        // The first 600 frames let the session settle and aren't counted; the next 600 are. The
        // division uses a double to keep fractions: 900 bytes in 600 frames are 1.5 a frame.
        // Allocations on other threads, such as those of a connection, don't count.
        const int frames = 600;
        for (var i = 0; i < frames; i++) Engine.Frame();
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        for (var i = 0; i < frames; i++) Engine.Frame();
        var perFrame = (GC.GetAllocatedBytesForCurrentThread() - allocated) / (double)frames;
        // The session ends while the engine still runs. The next call to Begin starts an engine of
        // its own, so this one has to be shut down first.
        GameStart.Services.EndSession();
        Engine.Shutdown();
        return new(seconds, megabytes, answer, commands, perFrame);
    }

    /// <summary>
    /// Checks the condition before the first frame, so one that is already true costs nothing.
    /// There is no time limit: a condition that stays false keeps the benchmark running.
    /// </summary>
    static void RunUntil(Func<bool> until)
    {
        for (; !until(); Thread.Sleep(16)) Engine.Frame();
    }

    /// <summary>Returns the fastest round, since other processes may use the processor.</summary>
    static (double Microseconds, long Bytes) Measure(Func<Task> ask)
    {
        var best = (Microseconds: double.MaxValue, Bytes: 0L);
        for (var round = 0; round < Rounds; round++)
        {
            // The allocation count covers all threads of the process. Since the echo server runs
            // here too, it includes both ends of the connection.
            var (start, bytes) = (Stopwatch.GetTimestamp(), GC.GetTotalAllocatedBytes(true));
            // Each call is awaited before the next one starts, so this measures the delay of a
            // single exchange, not how many could overlap. A round of 200 ms gives 40 µs per call.
            // Wait passes on the exception of a failed call and so ends the benchmark.
            Task.Run(async () =>
            {
                for (var i = 0; i < Calls; i++) await ask();
            }).Wait();
            // The time is taken before the precise allocation count, which would otherwise be
            // added to it.
            var time = Stopwatch.GetElapsedTime(start).TotalMicroseconds / Calls;
            if (time < best.Microseconds) best = (time, (GC.GetTotalAllocatedBytes(true) - bytes) / Calls);
        }
        return best;
    }

    /// <summary>
    /// Connects and shakes hands at once, outside the measured time. The returned function only
    /// writes a finished frame and reads the reply, so it is a lower bound to compare the gateway's
    /// client with.
    /// </summary>
    static Func<Task> BareStream(int port)
    {
        var client = new TcpClient("localhost", port) { NoDelay = true };
        var stream = new SslStream(client.GetStream());
        stream.AuthenticateAsClient("localhost", null, SslProtocols.Tls12, false);
        var frame = Frames.Write(new ClientServerMessageHeader { service = "s", tokenid = "t" }, new byte[Length]);
        // Builds a sample reply just to learn its length. The server returns the same token and
        // payload, so each reply fills this buffer exactly; with another length, the read would
        // wait for missing bytes or leave some for the next call.
        var answer = new byte[Frames.Write(new ServerClientMessageHeader { tokenid = "t" }, new byte[Length]).Length];
        return async () =>
        {
            await stream.WriteAsync(frame);
            await stream.ReadExactlyAsync(answer);
        };
    }

    /// <summary>
    /// Turns the network's listener callbacks into a task, so that Measure can await this call like
    /// one on the bare stream.
    /// </summary>
    static Task Ask(QLNetwork network)
    {
        var answer = new Answer();
        network.Send(new() { service = "s" }, new byte[Length], answer);
        return answer.Task;
    }

    /// <summary>
    /// Continuations run asynchronously, so the next call of the loop doesn't start inside the
    /// network's callback. A cancelled call becomes an exception, which reaches Measure instead of
    /// leaving it waiting.
    /// </summary>
    sealed class Answer() : TaskCompletionSource(TaskCreationOptions.RunContinuationsAsynchronously), INetworkResponseListener
    {
        public void OnNetworkResponse(NetworkResponse response) => SetResult();
        public void OnCancelled(NetworkCallCancelledReason reason) => SetException(new IOException($"{reason}"));
    }

    /// <summary>Starts a server that echoes every message, and returns its port.</summary>
    static int Listen(X509Certificate2 certificate)
    {
        // Port 0 lets the system pick a free one, which is known only after Start. Clients are
        // served without being awaited, so the gateway can connect while the bare stream is still
        // open.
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
            // The request's token goes back in the reply, which lets a client match the two. The
            // loop has no exit of its own: an exception ends it, and the stream is disposed.
            var (header, payload) = Frames.Split<ClientServerMessageHeader>(await Frames.Read(stream, length));
            await stream.WriteAsync(Frames.Write(new ServerClientMessageHeader { tokenid = header.tokenid }, payload));
        }
    }

    /// <summary>
    /// An overwrite other than 0 replaces a value that the variable already has.
    /// </summary>
    [DllImport("libc")]
    static extern int setenv(string name, string value, int overwrite);

    static X509Certificate2 MakeTrusted()
    {
        using var key = RSA.Create(2048);
        var request = new CertificateRequest("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        var names = new SubjectAlternativeNameBuilder();
        // Has to match the host name that both clients connect to, since the certificate is
        // checked against it.
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        // Marks the certificate as an authority, since it is its own issuer and serves as the
        // trusted root.
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        var certificate = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        // The process number keeps benchmarks that run at the same time from overwriting each
        // other's file. Only the certificate is written to it; the private key stays in memory,
        // with the returned object that the server uses.
        var file = Path.Combine(Path.GetTempPath(), $"kestrine-bench-{Environment.ProcessId}.pem");
        File.WriteAllText(file, certificate.ExportCertificatePem());
        AppDomain.CurrentDomain.ProcessExit += (_, _) => File.Delete(file);
        // Only this process trusts the certificate. OpenSSL doesn't see environment variables that are set through .NET.
        _ = setenv("SSL_CERT_FILE", file, 1);
        return certificate;
    }
}
