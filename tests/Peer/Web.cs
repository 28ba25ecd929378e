using System.Net;

namespace Kestrine.Peer;

/// <summary>The HTTP server. Services add their own paths.</summary>
public sealed class Web : IDisposable
{
    readonly HttpListener listener;
    readonly Dictionary<string, Action<HttpListenerContext, string>> paths = [];
    readonly FaultInjection faults;
    Task listening = Task.CompletedTask;

    public Web(int port, FaultInjection faults)
    {
        this.faults = faults;
        string address;
        if (port == 0) listener = FreePort.Listen(out address);
        else
        {
            listener = new();
            listener.Prefixes.Add(address = $"http://127.0.0.1:{port}/");
            listener.Start();
        }
        Address = address;
    }

    public int Port => new Uri(Address).Port;
    public string Address { get; }

    /// <param name="path">What the address begins with, like "files/".</param>
    /// <param name="answer">Gets the rest of the path, and answers with a method of this class, or closes the response itself.</param>
    public void Add(string path, Action<HttpListenerContext, string> answer) => paths.Add(path, answer);

    /// <summary>Serves the files of a folder, and none outside it.</summary>
    public void AddFolder(string path, string folder) => Add(path, (context, name) =>
    {
        var root = Path.GetFullPath(folder) + Path.DirectorySeparatorChar;
        var file = Path.GetFullPath(Path.Combine(root, name));
        if (file.StartsWith(root, StringComparison.Ordinal) && File.Exists(file)) SendFile(context, File.ReadAllBytes(file));
        else SendNothing(context);
    });

    /// <summary>Starts to answer requests, including those that have come already.</summary>
    public void Start() => listening = Task.Run(Listen);

    async Task Listen()
    {
        List<Task> answers = [];
        try
        {
            while (true)
            {
                var context = await listener.GetContextAsync();
                answers.Add(Task.Run(() => Answer(context)));
            }
        }
        // Thrown when the listener is closed.
        catch (Exception e) when (e is HttpListenerException or ObjectDisposedException) { }
        await Task.WhenAll(answers);
    }

    /// <summary>Stops answering requests.</summary>
    public void Dispose()
    {
        listener.Close();
        PeerHost.AwaitEnd(listening);
    }

    void Answer(HttpListenerContext context)
    {
        try
        {
            var asked = Uri.UnescapeDataString(context.Request.Url!.AbsolutePath).TrimStart('/');
            foreach (var (path, answer) in paths)
                if (asked.StartsWith(path, StringComparison.Ordinal))
                {
                    answer(context, asked[path.Length..]);
                    return;
                }
            SendNothing(context);
        }
        catch (Exception e)
        {
            Console.Error.WriteLine($"{context.Request.Url}: {e.Message}");
            context.Response.Abort();
        }
    }

    public static void SendNothing(HttpListenerContext context)
    {
        context.Response.StatusCode = 404;
        context.Response.Close();
    }

    public void SendFile(HttpListenerContext context, byte[] bytes)
    {
        if (faults.Take("missing"))
        {
            SendNothing(context);
            return;
        }
        if (bytes.Length > 0 && faults.Take("damage"))
        {
            bytes = [.. bytes];
            bytes[bytes.Length / 2] ^= 0x55;
        }
        context.Response.ContentLength64 = bytes.Length;
        if (faults.Take("cut"))
        {
            context.Response.OutputStream.Write(bytes, 0, bytes.Length / 2);
            context.Response.OutputStream.Flush();
            context.Response.Abort();
            return;
        }
        // If the speed is limited, the content is sent in ten pieces a second.
        foreach (var piece in bytes.Chunk(faults.FileSpeed > 0 ? faults.FileSpeed * 1024 / 10 : Math.Max(bytes.Length, 1)))
        {
            context.Response.OutputStream.Write(piece);
            context.Response.OutputStream.Flush();
            if (faults.FileSpeed > 0) Thread.Sleep(100);
        }
        context.Response.Close();
    }
}
