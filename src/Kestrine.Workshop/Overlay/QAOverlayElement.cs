using Kestrine.Game.Developer;

namespace Kestrine.Workshop.Overlay;

/// <summary>
/// A panel of the overlay: an area of the player's state, and cheats that change it. It reads the state anew each time it is shown.
/// </summary>
public abstract class QAOverlayElement : Component
{
    const string RestartLock = "Cheat.FlushAndRestartCoroutine";

    [Inject] protected readonly ScreenManager screenManager = null!;
    [Inject] protected readonly GameConfig gameConfig = null!;
    [Inject] protected readonly EventBus eventBus = null!;
    [Inject] protected readonly ICheatUtils cheatUtils = null!;
    [Inject] protected readonly CheatRunner cheats = null!;
    [Inject] readonly ICoroutineRunner coroutineRunner = null!;
    [Inject] readonly Signal<RestartEvent> restartEventDispatcher = null!;

    bool isSetUp;

    /// <summary>Creates the panel's controls. Called when the panel is first shown.</summary>
    protected abstract void Setup(ToolList controls);
    /// <summary>Updates the controls. Called each time the panel is shown.</summary>
    protected virtual void Refresh() { }

    protected sealed override void OnStarted()
    {
        Setup(Get<ToolList>()!);
        isSetUp = true;
        Refresh();
    }

    protected sealed override void OnEnabled()
    {
        if (isSetUp) Refresh();
    }

    protected void Cheat(CheatType cheat, int value1 = 0, int value2 = 0, string? string1 = null, long longValue1 = 0)
    {
        if (cheat == CheatType.SkipTime)
        {
            cheatUtils.SkipTime(value1);
            return;
        }
        var transaction = cheats.Run(cheat, value1, value2, string1, longValue1);
        // Only the currency bar has to be notified. Other elements are notified by the command itself.
        if (transaction == null || cheat != CheatType.Currency) return;
        var currency = Array.Find(gameConfig.Currencies, candidate => candidate.id == (uint)longValue1);
        screenManager.UseScreen<CurrencyHUD>(this, bar => bar.UpdateCurrencyToLastSeenValue(currency));
    }

    /// <summary>Returns whether something is selected. If not, says that there is nothing left to choose.</summary>
    protected bool CheckChoice(ToolDropDown choice)
    {
        if (choice.Selected >= 0) return true;
        cheats.Say("There is nothing left to choose.");
        return false;
    }

    protected void FlushAndRestart() => coroutineRunner.StartCoroutine(FlushAndRestartCoroutine());

    System.Collections.IEnumerator FlushAndRestartCoroutine()
    {
        using (eventBus.LockInteraction(RestartLock)) yield return cheatUtils.FlushAuditsAndRpcs();
        restartEventDispatcher.Dispatch(default);
    }

    /// <summary>Hides the panels, so that the game below them is visible.</summary>
    protected void Close()
    {
        if (Object.GetInParents<QAOverlayDialog>() is { } overlay) overlay.GetInChildren<OverlayWidget>()!.ToggleState();
    }
}
