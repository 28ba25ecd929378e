/*
 * Moves the game ahead by a span: the debug offset grows first, then the shop, frontend state and
 * gacha boxes adjust to it, and then the box visuals are told to refresh.
 */
namespace Kestrine.Rules.Cheats;

/// <summary>Moves the game's clock, and updates everything that depends on it.</summary>
sealed class TimeCheat(
    UserDebugData debugData, FrontendStateData frontendState, ShopSystem shop, CampaignGachaBoxesSystem boxes,
    IMorvicEventDispatcher events)
{
    public void Skip(DateTime timeNow, TimeSpan span)
    {
        debugData.Cmd_Cheat_AddSkipTime(span);
        // A stored time of zero or less is left alone. Otherwise it moves back by the span, so the
        // last cycle looks that much older.
        if (frontendState.ShopState.songCycledTimeMsecs > 0) frontendState.ShopState.songCycledTime -= span;
        shop.Cmd_Cheat_SkipTime(timeNow, span);
        frontendState.Cmd_OnCheatSkipTime(span);
        boxes.Cmd_Cheat_SkipTime(timeNow, span);
        events.Dispatch(new RefreshCampaignGachaBoxVisuals());
        Logger.LogCh(
            "Debug", "Cheat skipping time, timeNow (with cheat skip applied):", timeNow + debugData.GetDebugCheatSkipTimespan(),
            ", timespan change:", span);
    }
}
