using Kestrine.Model.Rpc;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.App;

/// <summary>Base class of the two services of the game's server. Handles their headers, and the server's time.</summary>
public abstract class AbstractGameService : AbstractRpcService<BatchRequestHeader, BatchResponseHeader, RequestHeader, ResponseHeader>
{
    long lastResponseTimestampMsecs;

    public override Type RpcEnumType => typeof(RpcType);

    protected override void PopulateBatchRequestHeader(BatchRequestHeader header) =>
        header.lastResponseTimestampMsecs = lastResponseTimestampMsecs;

    protected override void SetServerTime(BatchResponse batchResp)
    {
        base.SetServerTime(batchResp);
        lastResponseTimestampMsecs = Math.Max(lastResponseTimestampMsecs, batchResp.serverTimeMsecs);
    }
}

/// <summary>Sends commands that change the player's profile, with the version of the profile that they build on.</summary>
public sealed class WriteAccessGameService : AbstractGameService
{
    int profileSaveVersion;
    IMorvicPlayerData? morvicPlayerData;

    public override string ServiceName => "gameservice";

    public void SetProfileVersionToTrack(IMorvicPlayerData playerData)
    {
        morvicPlayerData = playerData;
        profileSaveVersion = playerData.SaveCount;
    }

    protected override void PopulateBatchRequestHeader(BatchRequestHeader header)
    {
        base.PopulateBatchRequestHeader(header);
        if (morvicPlayerData is null) return;
        header.profileVersion = Math.Max(0, profileSaveVersion);
        profileSaveVersion = morvicPlayerData.SaveCount;
    }
}

/// <summary>Sends requests that change nothing.</summary>
public sealed class ReadOnlyProfileGameService : AbstractGameService
{
    public override string ServiceName => "readonlygameservice";

    protected override void PopulateBatchRequestHeader(BatchRequestHeader header)
    {
        base.PopulateBatchRequestHeader(header);
        header.preventProfileWrites = true;
    }
}
