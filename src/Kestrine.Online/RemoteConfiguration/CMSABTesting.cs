using System.Collections;
using Kestrine.Model.RemoteConfiguration;

namespace Kestrine.Online.RemoteConfiguration;

/// <summary>
/// The A/B tests of the player, and their variants. The server applies them to the configuration that it sends. This class stores them, and
/// lets testers see and change them.
/// </summary>
public sealed class CMSABTesting(CMSManager cmsManager, CMSABTestStorage storage)
{
    /// <param name="IsSuccess">Whether the server has answered. If not, the other values mean nothing.</param>
    public sealed record ABTestsInfo(
        bool IsSuccess, List<ABTest>? abTests = null, List<ABTestUserAllocation>? existingAllocations = null, bool IsNewUser = false);

    /// <summary>Requests the running A/B tests. The callback is called once, even if the request fails.</summary>
    public void GetTestsForQA(Action<ABTestsInfo> callback) => cmsManager.Service.Parent.StartCoroutine(GetTests(callback));

    IEnumerator GetTests(Action<ABTestsInfo> callback)
    {
        GetAbTestsCommand command = new() { PlayerRegistrationDate = cmsManager.GetPlayerRegistrationDate?.Invoke() ?? 0 };
        yield return cmsManager.Service.ExecuteTask(command);
        callback(command is not { Error: null, Tests: { } tests } ? new(false)
            : new(true, [.. tests.abTests.Where(static test => test.state == ABTestState.ABTestRunning)], [.. tests.userAllocations],
                cmsManager.IsNewPlayer?.Invoke() ?? tests.newUser));
    }

    /// <summary>Assigns these test variants to the player. The request is sent with the service's next batch.</summary>
    public void AllocateForQA(IEnumerable<ABTestUserAllocation> allocations) =>
        cmsManager.Service.Queue(new AllocateAbTestsCommand([.. allocations]));

    public Task<ABTestUserAllocation[]> GetAllocationsAsync(string clide, CancellationToken token) =>
        storage.GetAllocationsAsync(clide, token);

    public Task SaveAllocationsAsync(string clide, ABTestUserAllocation[]? allocations, CancellationToken token) =>
        storage.SaveAllocationsAsync(clide, allocations, token);
}

/// <summary>Stores which variants of A/B tests each account has. Each account has a file of its own.</summary>
public sealed class CMSABTestStorage
{
    readonly string dir;

    public CMSABTestStorage(string dir)
    {
        this.dir = dir;
        Directory.CreateDirectory(dir);
    }

    /// <summary>The path of the account's file. The id comes from the server, so it isn't used as a path itself.</summary>
    public string GetFileId(string clide) => $"{dir}/{FileNames.From(clide)}";

    /// <summary>Returns an empty array if there is no readable file.</summary>
    public async Task<ABTestUserAllocation[]> GetAllocationsAsync(string clide, CancellationToken token)
    {
        ThrowIfEmpty(clide);
        try { return ProtoItem.FromBytes<AbTestUserAllocations>(await File.ReadAllBytesAsync(GetFileId(clide), token)).allocations; }
        catch (Exception) { return []; }
    }

    /// <param name="allocations">Null deletes the file.</param>
    public Task SaveAllocationsAsync(string clide, ABTestUserAllocation[]? allocations, CancellationToken token)
    {
        try { ThrowIfEmpty(clide); }
        catch (ArgumentException e) { return Task.FromException(e); }
        return Background.Track(Task.Run(() =>
        {
            if (allocations == null) File.Delete(GetFileId(clide));
            else Write(clide, allocations);
            return true;
        }, token));
    }

    void Write(string clide, ABTestUserAllocation[] allocations)
    {
        try { AtomicFile.Write(GetFileId(clide), new AbTestUserAllocations { allocations = allocations }.ToBytes()); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // A failure is harmless, since the next session receives the allocations again.
            Logger.WarnCh(CMSManager.LOG_CH, "Can't keep allocations:", e.Message);
        }
    }

    static void ThrowIfEmpty(string clide)
    {
        if (string.IsNullOrEmpty(clide)) throw new ArgumentException("Clide must be set");
    }
}
