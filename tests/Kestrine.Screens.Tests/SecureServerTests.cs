using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Security.Cryptography.X509Certificates;
using Kestrine.Game.Server;
using Kestrine.Screens.Shell;
using Kestrine.Tests;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

/// <summary>The game and its server with an encrypted connection.</summary>
public sealed class SecureServerTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("kestrine-").FullName;

    public void Dispose() => Directory.Delete(folder, true);

    [DllImport("libc")]
    static extern int setenv(string name, string value, int overwrite);

    string MakeCertificate(string name)
    {
        using var key = RSA.Create(2048);
        CertificateRequest request = new("CN=localhost", key, HashAlgorithmName.SHA256, RSASignaturePadding.Pkcs1);
        SubjectAlternativeNameBuilder names = new();
        names.AddDnsName("localhost");
        request.CertificateExtensions.Add(names.Build());
        request.CertificateExtensions.Add(new X509BasicConstraintsExtension(true, false, 0, true));
        using var certificate = request.CreateSelfSigned(DateTimeOffset.UtcNow.AddDays(-1), DateTimeOffset.UtcNow.AddDays(1));
        var file = Path.Combine(folder, name);
        File.WriteAllText(file + ".pem", certificate.ExportCertificatePem());
        File.WriteAllBytes(file, certificate.Export(X509ContentType.Pkcs12));
        return file;
    }

    [Fact]
    public void The_game_only_connects_to_a_server_with_a_trusted_certificate()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "Elsewhere only the system's owner says who is trusted");
        var trusted = MakeCertificate("trusted");
        // The crypto library doesn't see environment variables that are set through .NET.
        _ = setenv("SSL_CERT_FILE", trusted + ".pem", 1);

        Assert.Null(Start(trusted));
        Assert.NotNull(Start(MakeCertificate("stranger")));
    }

    /// <summary>
    /// Starts the game with a server that has this certificate. Returns the error that is shown to the player, or null if a session begins.
    /// </summary>
    static LumoraErrorIncident? Start(string certificate)
    {
        using PeerProcess peer = new(moreOptions: $"--certificate \"{certificate}\"");
        using HeadlessPlatform platform = new(1080, 1920);
        Engine.Start(platform);
        using PeerConnection on = new(peer);
        GameStart.Services = new ServerServices(new("localhost", peer.Port, "peer") { useSsl = true });
        // The game doesn't retry with an untrusted server, however long retries are allowed.
        var config = Config.GameConfig.Config.RpcServicesConfig!;
        var shipped = config.NetConfig;
        config.NetConfig = new() { retryTimeoutMsecs = 600_000 };
        try
        {
            DiContainer? session = null;
            Routine.Start(GameStart.Begin(begun => session = begun));
            var errors = Quillon.Hosting.Contexts.AppContext.Instance.Container.Resolve<ErrorHandling>()!;
            LumoraErrorIncident? told = null;
            Eventually.Await(() => session != null || (told ??= errors.QueuedIncident) != null, () =>
            {
                Thread.Sleep(1);
                Engine.Frame();
            });
            return told;
        }
        finally
        {
            config.NetConfig = shipped;
            Engine.Shutdown();
        }
    }
}
