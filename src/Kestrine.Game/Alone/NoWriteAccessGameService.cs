namespace Kestrine.Game.Alone;

/// <summary>Sends no commands, since there is no server: the profile is stored on this device.</summary>
public sealed class NoWriteAccessGameService : IWriteAccessGameService
{
    public void StartSession(StartSessionRequest request, Action<MyProfileTO?> callback) => throw NotHere();
    public void Queue(ExecuteMorvicAuditReq audit) => throw NotHere();
    public void Execute(ExecuteMorvicRpcReq request, Action<ExecuteMorvicRpcResp?> callback) => throw NotHere();

    static NotSupportedException NotHere() => new("This game has no server");
}
