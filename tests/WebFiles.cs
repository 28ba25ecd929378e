using System.Collections.Concurrent;
using System.Net;

namespace Kestrine.Tests;

/// <summary>A web server on this machine that serves files and records all requests.</summary>
sealed class WebFiles : IDisposable
{
    readonly HttpListener listener;

    public WebFiles()
    {
        listener = FreePort.Listen(out var address);
        Address = address;
        BackgroundServer.Run(Serve);
    }

    public string Address { get; }
    /// <summary>The served files by path. Other paths are answered with "not found".</summary>
    public ConcurrentDictionary<string, byte[]> Files { get; } = new();
    public ConcurrentQueue<string> Asked { get; } = new();
    /// <summary>The bodies of all requests so far, except empty ones.</summary>
    public ConcurrentQueue<string> Told { get; } = new();
    /// <summary>Requests aren't answered until this task has ended.</summary>
    public Task Ready { get; set; } = Task.CompletedTask;

    async Task Serve()
    {
        while (true)
        {
            var context = await listener.GetContextAsync();
            BackgroundServer.Run(() => Answer(context));
        }
    }

    async Task Answer(HttpListenerContext context)
    {
        var path = context.Request.Url!.AbsolutePath[1..];
        if (context.Request.HasEntityBody)
        {
            using StreamReader body = new(context.Request.InputStream);
            Told.Enqueue(await body.ReadToEndAsync());
        }
        Asked.Enqueue(path);
        await Ready;
        if (Files.TryGetValue(path, out var bytes)) context.Response.Close(bytes, willBlock: false);
        else
        {
            context.Response.StatusCode = 404;
            context.Response.Close();
        }
    }

    public void Dispose() => listener.Close();
}
