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
sealed partial class OnlyGame(string folder) : IDisposable
{
    /// <summary>In bytes. No link is as long.</summary>
    const int LongestMessage = 1024;
    const uint AnyProgram = uint.MaxValue;
    static readonly TimeSpan longestWait = TimeSpan.FromSeconds(1);
    static readonly TimeSpan longestCall = TimeSpan.FromSeconds(0.25);
    /// <summary>The other one may have been started in the same moment, on a busy machine.</summary>
    static readonly TimeSpan longestStart = TimeSpan.FromSeconds(5);
    /// <summary>In which the other one saves, when it is just being closed.</summary>
    static readonly TimeSpan longestEnd = TimeSpan.FromSeconds(2);

    readonly CancellationTokenSource end = new();
    /// <summary>A socket beside what it guards, or a name where the system keeps such names itself.</summary>
    readonly string pipe = OperatingSystem.IsWindows()
        ? $"kestrine-{Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(folder)), 0, 8)}" : Path.Combine(folder, "door");
    FileStream? claim;

    /// <summary>False when another game has the folder. One that can't be written can't be claimed either: nothing is lost there.</summary>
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
    /// Takes the folder, or asks the one that has it to show itself. Who closes the game and starts it again at once meets the first one
    /// while it still saves, and gets the folder after it.
    /// </summary>
    /// <param name="link">The other one follows it, too.</param>
    /// <returns>Null when the folder is taken, otherwise whether the other one answered.</returns>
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
                // Before this one closes, or whoever waits behind would find none.
                next = OpenDoor();
                show();
                if (await ReadLink(door).ConfigureAwait(false) is { Length: > 0 } link) follow(link);
            }
        }
        catch (OperationCanceledException) { }
        // The game runs all the same. Only a second one can't show it.
        catch (Exception e) when (IsNoDoor(e)) { }
        finally { next?.Dispose(); }
    }

    NamedPipeServerStream OpenDoor() => new(
        pipe, PipeDirection.In, NamedPipeServerStream.MaxAllowedServerInstances, PipeTransmissionMode.Byte,
        PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);

    /// <summary>Sockets can't have a long path, and some disks hold none.</summary>
    static bool IsNoDoor(Exception e) => e is IOException or UnauthorizedAccessException or SocketException or ArgumentException;

    /// <summary>Empty when the other one has none, or doesn't come to its end.</summary>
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
