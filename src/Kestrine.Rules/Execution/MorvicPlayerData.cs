/*
 * Wraps the stored session record: the properties read straight through to dataTO, and the two
 * internal methods update it. OnExecuteStartSession makes all its checks before its first write,
 * so a refused request leaves the record as it was. OnPostExecution stamps each save. Both get
 * their time from the caller and read no clock.
 */
namespace Kestrine.Rules.Execution;

/// <summary>The session's record in the profile. This class updates it when a session starts, and at each save.</summary>
public sealed class MorvicPlayerData(IMorvicGameSetup gameSetup, PlayerMorvicDataTO dataTO) : IMorvicPlayerData
{
    static readonly TimeSpan maxOffsetFromUTC = TimeSpan.FromHours(15);

    internal PlayerMorvicDataTO DataTO => dataTO;

    public TimeSpan OffsetFromUTC => dataTO.offsetFromUTC;
    public string Clide => dataTO.clide;
    public int GameLogicVersion => dataTO.version;
    public DateTime ProfileCreationTime => dataTO.creationTime;
    public string SessionGuid => dataTO.sessionGuid;
    public int SessionCount => dataTO.sessionCount;
    public DateTime SessionStartedTime => dataTO.sessionStartedTime;
    public DateTime LastSavedTime => dataTO.lastSavedTime;
    public int SaveCount => dataTO.saveCount;
    public DateTime PreviousSessionStartedTime => dataTO.lastSessionStartTime;
    public DateTime PreviousSessionLastSavedTime => dataTO.lastSessionLastSavedTime;
    public int Platform => dataTO.platform;
    public string AppId => dataTO.appId;
    public string InstallId => dataTO.installId;
    public string ClientVersion => dataTO.clientVersion;

    internal MorvicResult OnExecuteStartSession(StartSessionRequest request)
    {
        if (request.morvicData is not { } data)
            return MorvicResult.CreateFail(MorvicErrorCodes.PlayerDataIsNull, "StartSessionRequest.morvicData is null");
        // Both version limits are inclusive: with a minimum of 3 and a current version of 5, a
        // device at 3, 4 or 5 passes, while 2 and 6 get different error codes.
        if (data.version < gameSetup.MinimumRequiredVersion)
            return MorvicResult.CreateFail(
                MorvicErrorCodes.LogicVersionTooLow, "Game logic version too low (IMorvicGameSetup.MinimumRequiredVersion), " +
                $"required {gameSetup.MinimumRequiredVersion} but was {data.version}");
        if (data.version > gameSetup.CurrentVersion)
            return MorvicResult.CreateFail(
                MorvicErrorCodes.LogicVersionTooHigh, "Game logic version too high (IMorvicGameSetup.CurrentVersion), " +
                $"current {gameSetup.CurrentVersion} but was {data.version}");
        // Duration() drops the sign, so one comparison covers both directions: +15:00 and -15:00
        // pass, -15:01 fails.
        if (data.offsetFromUTC.Duration() > maxOffsetFromUTC)
            return MorvicResult.CreateFail(
                MorvicErrorCodes.TimeZoneIsOutOfRange, $"Time zone out of range: {data.offsetFromUTC.TotalMilliseconds}");

        // A request without a clide keeps the stored one.
        if (!string.IsNullOrEmpty(request.clide)) dataTO.clide = request.clide;
        // Only a record whose creationTimeMsecs is still 0 takes the request's time.
        if (dataTO.creationTimeMsecs == 0) dataTO.creationTime = request.timestamp;
        // Must run before sessionStartedTime is overwritten below, or the previous session's start
        // would be lost.
        dataTO.lastSessionStartTime = dataTO.sessionStartedTime;
        dataTO.lastSessionLastSavedTime = dataTO.lastSavedTime;
        dataTO.version = data.version;
        dataTO.sessionGuid = data.sessionGuid;
        dataTO.sessionCount++;
        dataTO.sessionStartedTime = request.timestamp;
        dataTO.offsetFromUTC = data.offsetFromUTC;
        dataTO.platform = data.platform;
        dataTO.clientVersion = data.clientVersion;
        dataTO.appId = data.appId;
        dataTO.installId = data.installId;
        return MorvicResult.SuccessfulResult;
    }

    internal void OnPostExecution(DateTime timestamp)
    {
        dataTO.lastSavedTime = timestamp;
        dataTO.saveCount++;
    }
}
