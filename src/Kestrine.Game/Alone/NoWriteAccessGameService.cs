namespace Kestrine.Game.Alone;

/// <summary>There is no server. The profile lives on this device, and nothing is sent.</summary>
public sealed class NoWriteAccessGameService : IWriteAccessGameService
{
    public void StartSession(StartSessionRequest request, Action<MyProfileTO?> callback) => throw NotHere();
    public void Queue(ExecuteMorvicAuditReq audit) => throw NotHere();
    public void Execute(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> callback) => throw NotHere();

    static NotSupportedException NotHere() => new("This game has no server");
}
