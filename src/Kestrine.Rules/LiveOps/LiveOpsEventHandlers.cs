namespace Kestrine.Rules.LiveOps;

/// <summary>Finds who handles an event.</summary>
public sealed class LiveOpsEventHandlers
{
    // empty yet: the events' owner fills these in
    public void Cmd_OnSessionStarted() { }
    public void Cmd_SanitiseRoosters() { }
    public void ForEachActiveEvent(Action<ILiveOpsEventTypeHandler> callback) { }
    public ILiveOpsEventTypeHandler? GetHandler(IBaseLiveOpsEvent? liveOpsEvent) => null;
    public void Cmd_Cheat_SetScore(int score) { }
    public void Cmd_Cheat_SetNextSpinAsGrandPrize() { }
    public void Cmd_Cheat_ClearTotaliserSongs() { }
}
