using System.Diagnostics;
using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine;

/// <summary>
/// Lets only one game at a time save its results in a folder, since two would overwrite each other's. A second game asks the first to show
/// its window.
/// </summary>
sealed partial class SingleInstance(string folder) : IDisposable
{
    /// <summary>In bytes. No link is that long.</summary>
    const int LongestMessage = 1024;
    const uint AnyProgram = uint.MaxValue;
    static readonly TimeSpan longestWait = TimeSpan.FromSeconds(1);
    static readonly TimeSpan longestCall = TimeSpan.FromSeconds(0.25);
    /// <summary>Time for the other game to answer: it may have been started at the same moment, on a busy machine.</summary>
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(5);
    /// <summary>Time for the other game to save, if it is just being closed.</summary>
    static readonly TimeSpan longestEnd = TimeSpan.FromSeconds(2);

    readonly CancellationTokenSource end = new();
    /// <summary>
    /// The pipe on which a second game calls this one: a socket in the folder, or on Windows a name that is derived from the folder.
    /// </summary>
    readonly string pipe = OperatingSystem.IsWindows()
        ? $"kestrine-{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 8)}" : Path.Combine(folder, "door");
    FileStream? claim;

    /// <summary>
    /// Returns false if another game uses the folder. Returns true if the folder can't be written, since no saves can be overwritten there.
    /// </summary>
    bool Claim(out string? cantSave)
    {
        cantSave = null;
        try
        {
            Directory.CreateDirectory(folder);
            claim = new(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (SafeFile.IsTaken(e)) { return false; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { cantSave = e.Message; }
        return true;
    }

    /// <summary>
    /// Claims the folder, or asks the game that uses it to show its window. If that game is just being closed, waits until it has saved,
    /// and then claims the folder.
    /// </summary>
    /// <param name="link">A link that the other game should open.</param>
    /// <returns>Null if this game has claimed the folder, otherwise whether the other game answered.</returns>
    public bool? ClaimOrAskOther(string? link, out string? cantSave)
    {
        var hasAnswered = false;
        for (var wait = Stopwatch.StartNew(); !Claim(out cantSave); Thread.Sleep(20))
        {
            if (wait.Elapsed > (hasAnswered ? longestEnd : longestStart)) return hasAnswered;
            if (hasAnswered || !Call(link)) continue;
            hasAnswered = true;
            wait.Restart();
        }
        return null;
    }

    bool Call(string? link)
    {
        // On Windows, a program can't bring its window to the front unless the user has just started it. Such a program can give others
        // permission.
        if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(AnyProgram);
        try
        {
            using NamedPipeClientStream call = new(".", pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            call.Connect(longestCall);
            call.Write(Encoding.UTF8.GetBytes(link ?? ""));
            return true;
        }
        catch (Exception e) when (IsPipeFailure(e) || e is TimeoutException) { return false; }
    }

    [LibraryImport("user32")]
    private static partial int AllowSetForegroundWindow(uint program);

    public async void Listen(Action show, Action<string> follow)
    {
        NamedPipeServerStream? next = null;
        try
        {
            next = OpenPipe();
            while (!end.IsCancellationRequested)
            {
                using var connection = next;
                await connection.WaitForConnectionAsync(end.Token).ConfigureAwait(false);

                // Opened before the current pipe closes, otherwise the next caller would find none.
                next = OpenPipe();
                show();
                if (await ReadLink(connection).ConfigureAwait(false) is { Length: > 0 } link) follow(link);
            }
        }
        catch (OperationCanceledException) { }
        // The game also runs without the pipe. But then, a second game can't ask it to show its window.
        catch (Exception e) when (IsPipeFailure(e)) { }
        finally { next?.Dispose(); }
    }

    NamedPipeServerStream OpenPipe() => new(
        pipe, PipeDirection.In, NamedPipeServerStream.MaxAllowedServerInstances, PipeTransmissionMode.Byte,
        PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);

    /// <summary>
    /// Whether an exception means that the pipe can't be used. Except on Windows, it is a socket: its path can't be long, and some disks
    /// don't support sockets.
    /// </summary>
    static bool IsPipeFailure(Exception e) => e is IOException or UnauthorizedAccessException or SocketException or ArgumentException;

    /// <summary>Reads the link that the other game sends. Empty if it has none, or doesn't finish in time.</summary>
    async Task<string> ReadLink(NamedPipeServerStream connection)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        patience.CancelAfter(longestWait);
        try
        {
            var message = new byte[LongestMessage];
            var length = await connection.ReadAtLeastAsync(
                message, message.Length, throwOnEndOfStream: false, patience.Token).ConfigureAwait(false);
            return length < message.Length ? Encoding.UTF8.GetString(message, 0, length) : "";
        }
        catch (Exception e) when (e is IOException or OperationCanceledException) { return ""; }
    }

    public void Dispose()
    {
        end.Cancel();
        claim?.Dispose();
    }
}
