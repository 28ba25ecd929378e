using System.Diagnostics;
using System.Net.Http.Headers;
using System.Text;

namespace Kestrine.Peer.IntegrationTests;

/// <summary>A test server that runs for one command. Its output is read all the time, since a full pipe would block it.</summary>
sealed class TestServerProcess : IDisposable
{
    /// <summary>The maximum number of attempts to reach the server. A busy machine may need long to start it.</summary>
    const int MostAttempts = 60;
    static readonly TimeSpan pause = TimeSpan.FromSeconds(1);

    readonly Process process;
    readonly Task<string> output, errors;

    TestServerProcess(Process process) =>
        (this.process, output, errors) = (process, process.StandardOutput.ReadToEndAsync(), process.StandardError.ReadToEndAsync());

    /// <summary>Starts the server program. Returns null if the settings name none: a server must be running already then.</summary>
    public static TestServerProcess? Start(MorvicRemoteIntegrationTestSettings settings)
    {
        if (string.IsNullOrEmpty(settings.RemoteExePath)) return null;
        Console.WriteLine($"Starting test server: {settings.RemoteExePath}  url: {settings.RemoteUrl}");
        TestServerProcess server = new(Process.Start(new ProcessStartInfo(settings.RemoteExePath, settings.RemoteUrl!)
        {
            CreateNoWindow = true, UseShellExecute = false, RedirectStandardOutput = true, RedirectStandardError = true,
        })!);
        Thread.Sleep(pause);
        return server;
    }

    public static MorvicRemoteIntegrationTestResponse SendAndGetResponse(
        string url, MorvicRemoteIntegrationTestRequest request, TestServerProcess? server)
    {
        var answer = Send(url, Encoding.UTF8.GetBytes(TesselJson.Serialize(request)));
        if (answer.StartsWith('{')) return TesselJson.Deserialize<MorvicRemoteIntegrationTestResponse>(answer, resolveOneOfs: true)!;
        if (answer.Length > 0) throw new InvalidOperationException("Unknown response, expecting json but received: " + answer);
        if (server?.errors.Result is { Length: > 0 } errors)
            throw new InvalidOperationException(
                "Error in HTTP server (if you don't see useful info below, try look in other failed tests because other failed tests may cause " +
                "http server to get into a bad state)\n" + errors);
        Console.WriteLine(server?.output.Result);
        throw new InvalidOperationException("No HTTP response. See errors in log.");
    }

    static string Send(string url, byte[] body)
    {
        using HttpClient client = new();
        for (var attempt = 1; ; attempt++)
            try
            {
                using HttpRequestMessage message = new(HttpMethod.Post, url)
                {
                    Content = new ByteArrayContent(body)
                    {
                        Headers = { ContentType = new MediaTypeHeaderValue("application/x-www-form-urlencoded") },
                    },
                };
                using var response = client.Send(message);
                using StreamReader reader = new(response.Content.ReadAsStream());
                return reader.ReadToEnd();
            }
            // The server isn't listening yet. Anything else is a fault.
            catch (HttpRequestException e) when (e.HttpRequestError == HttpRequestError.ConnectionError && attempt < MostAttempts)
            {
                Console.WriteLine($"GetRequestStream error in attempt {attempt} - {e.Message}");
                Thread.Sleep(pause);
            }
    }

    /// <summary>Waits for the process to end, since the next one listens at the same address.</summary>
    public void Dispose()
    {
        if (!process.WaitForExit(pause)) process.Kill();
        process.WaitForExit();
        process.Dispose();
    }
}
