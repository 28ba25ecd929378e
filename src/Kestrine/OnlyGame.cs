using System.IO.Pipes;

namespace Kestrine;

/// <summary>
/// One game at a time keeps its results in a folder, since two would overwrite each other's. A second one asks the first to show itself.
/// </summary>
sealed class OnlyGame(string folder) : IDisposable
{
    readonly CancellationTokenSource end = new();
    readonly string pipe = $"kestrine-{Convert.ToHexString(System.Security.Cryptography.SHA256.HashData(System.Text.Encoding.UTF8.GetBytes(folder)), 0, 8)}";
    FileStream? claim;

    /// <summary>False when another game has the folder. One that can't be written can't be claimed either: nothing is lost there.</summary>
    public bool Claim(out string? cantSave)
    {
        cantSave = null;
        try
        {
            Directory.CreateDirectory(folder);
            claim = new(Path.Combine(folder, "in-use"), FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
        }
        catch (IOException e) when (IsTaken(e)) { return false; }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { cantSave = e.Message; }
        return true;
    }

    /// <summary>Rather than on a disk that can't be written. The codes are those of Windows, Linux and macOS.</summary>
    static bool IsTaken(IOException e) => e.HResult is unchecked((int)0x80070020) or 11 or 35;

    /// <summary>False when it doesn't answer.</summary>
    public bool AskOtherToShow()
    {
        try
        {
            using NamedPipeClientStream call = new(".", pipe, PipeDirection.Out, PipeOptions.CurrentUserOnly);
            call.Connect(1000);
            return true;
        }
        catch (Exception e) when (e is IOException or TimeoutException or UnauthorizedAccessException) { return false; }
    }

    public async void Listen(Action show)
    {
        try
        {
            while (!end.IsCancellationRequested)
            {
                using NamedPipeServerStream door = new(pipe, PipeDirection.In, 1, PipeTransmissionMode.Byte, PipeOptions.Asynchronous | PipeOptions.CurrentUserOnly);
                await door.WaitForConnectionAsync(end.Token).ConfigureAwait(false);
                show();
            }
        }
        catch (Exception e) when (e is IOException or OperationCanceledException or UnauthorizedAccessException) { }
    }

    public void Dispose()
    {
        end.Cancel();
        claim?.Dispose();
    }
}
