using System.Diagnostics;
using System.IO.Pipes;
using System.Net.Sockets;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine;

/// <summary>
/// One game at a time keeps its results in a folder, since two would overwrite each other's. A second one asks the first to show itself.
/// </summary>
sealed partial class SingleInstance(string folder) : IDisposable
{
    /// <summary>In bytes. No link is as long.</summary>
    const int LongestMessage = 1024;
    const uint AnyProgram = uint.MaxValue;
    static readonly TimeSpan longestWait = TimeSpan.FromSeconds(1);
    static readonly TimeSpan longestCall = TimeSpan.FromSeconds(0.25);
    /// <summary>Time for the other game to answer: it may have been started at the same moment, on a busy machine.</summary>
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(5);
    /// <summary>Time for the other game to save, if it is just being closed.</summary>
    static readonly TimeSpan longestEnd = TimeSpan.FromSeconds(2);

    readonly CancellationTokenSource end = new();
    /// <summary>The pipe through which a second game calls: a socket in the folder, on Windows a name that is derived from it.</summary>
    readonly string pipe = OperatingSystem.IsWindows()
        ? $"kestrine-{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 8)}" : Path.Combine(folder, "door");
    FileStream? claim;

    /// <summary>
    /// Returns false if another game uses the folder. A folder that can't be written is never refused: no saves can be overwritten there.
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
        // Windows lets no program come forward by itself. One that the user has just started may, and may allow it to others.
        if (OperatingSystem.IsWindows()) AllowSetForegroundWindow(AnyProgram);
        try
        {
            using NamedPipeClientStream call = new(".", pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            call.Connect(longestCall);
            call.Write(Encoding.UTF8.GetBytes(link ?? ""));
            return true;
        }
        catch (Exception e) when (IsNoDoor(e) || e is TimeoutException) { return false; }
    }

    [LibraryImport("user32")]
    private static partial int AllowSetForegroundWindow(uint program);

    public async void Listen(Action show, Action<string> follow)
    {
        NamedPipeServerStream? next = null;
        try
        {
            next = OpenDoor();
            while (!end.IsCancellationRequested)
            {
                using var door = next;
                await door.WaitForConnectionAsync(end.Token).ConfigureAwait(false);

                // Opened before the current pipe closes, otherwise the next caller would find none.
                next = OpenDoor();
                show();
                if (await ReadLink(door).ConfigureAwait(false) is { Length: > 0 } link) follow(link);
            }
        }
        catch (OperationCanceledException) { }
        // The game runs without the pipe, too. Only a second game can't ask it to show its window.
        catch (Exception e) when (IsNoDoor(e)) { }
        finally { next?.Dispose(); }
    }

    NamedPipeServerStream OpenDoor() => new(
        pipe, PipeDirection.In, NamedPipeServerStream.MaxAllowedServerInstances, PipeTransmissionMode.Byte,
        PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);

    /// <summary>Whether the pipe is unavailable: a socket's path can't be long, and some disks support no sockets.</summary>
    static bool IsNoDoor(Exception e) => e is IOException or UnauthorizedAccessException or SocketException or ArgumentException;

    /// <summary>Reads the link that the other game sends. Empty if it has none, or doesn't finish in time.</summary>
    async Task<string> ReadLink(NamedPipeServerStream door)
    {
        using var patience = CancellationTokenSource.CreateLinkedTokenSource(end.Token);
        patience.CancelAfter(longestWait);
        try
        {
            var message = new byte[LongestMessage];
            var length = await door.ReadAtLeastAsync(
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
