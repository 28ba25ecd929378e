using System.Collections;
using Kestrine.Screens.Rewards;

namespace Kestrine.Workshop.Overlay;

/// <summary>A panel for the totaliser event, in which points add up to rewards.</summary>
public sealed class QAOverlayTotaliserEventElement : QAOverlayElement
{
    /// <summary>The number of buttons per currency: +1, +10… up to +10,000.</summary>
    const int Powers = 5;

    [Inject] readonly UserLiveOpsEvents liveOpsEvents = null!;
    [Inject] readonly LiveOpsTotaliserEventSettings settings = null!;
    [Inject] readonly ICoroutineRunner runner = null!;

    int[] levels = [];
    TamberText state = null!;
    ToolDropDown levelChoice = null!;
    UIButtonText nextLevel = null!;
    bool claiming;

    LiveOpsTotaliserEvent? TotaliserEvent => liveOpsEvents.FindAnyTyped<LiveOpsTotaliserEvent>();

    protected override void Setup(ToolList controls)
    {
        state = controls.Status();
        AddPowers("Points", static (panel, running) => running.TotaliserProgress.CurrencyDefinition);
        AddPowers("Boosters", static (panel, running) => panel.settings.boostersCurrency);
        levelChoice = controls.DropDown([]);
        controls.Button("Reach this reward", () => Reach(levelChoice.Selected));
        nextLevel = controls.Button("Next reward", () => Reach(0));
        controls.Button("Claim All Rewards", () => WithEvent(running =>
        {
            if (claiming) cheats.Say("Rewards are being claimed.");
            else if (running.GetClaimableRewards().Count == 0) cheats.Say("There is nothing to claim.");
            else runner.StartCoroutine(ClaimAll(running));
        }));
        controls.Button("Clear Songs", () => WithEvent(_ => Cheat(CheatType.ClearTotaliserSongs)));

        void AddPowers(string name, Func<QAOverlayTotaliserEventElement, LiveOpsTotaliserEvent, CurrencyDefinition?> getCurrency)
        {
            controls.Status(name);
            var row = controls.Row();
            for (int i = 0, amount = 1; i < Powers; i++, amount *= 10)
            {
                var added = amount;
                row.Button("+" + added, () => WithEvent(running =>
                    Cheat(CheatType.Currency, added, longValue1: getCurrency(this, running)?.id ?? 0)));
            }
        }
    }

    void WithEvent(Action<LiveOpsTotaliserEvent> act)
    {
        if (TotaliserEvent is { } running) act(running);
        else cheats.Say("No such event is on.");
        Refresh();
    }

    protected override void Refresh()
    {
        if (TotaliserEvent?.TotaliserProgress is not { } progress)
        {
            state.SetLocalisedText("No event with points is on.");
            levels = [];
        }
        else
        {
            state.SetLocalisedText($"{progress.TotalPointsCollected} points");
            var next = progress.GetRewardIndexWorkingTowards();
            levels = [.. Enumerable.Range(0, progress.Rewards.Length).Where(level => level >= next)];
        }
        levelChoice.Setup([.. levels.Select(static level => $"Reward {level + 1}")]);
        nextLevel.SetText(levels.Length == 0 ? "Next LVL" : $"Next LVL ({levels[0] + 1})");
    }

    void Reach(int choice) => WithEvent(running =>
    {
        var progress = running.TotaliserProgress;
        var missing = choice < 0 || choice >= levels.Length ? 0
            : progress.Rewards[levels[choice]].countRequired - progress.TotalPointsCollected;
        if (missing > 0) Cheat(CheatType.Currency, missing, longValue1: progress.CurrencyDefinition?.id ?? 0);
        else cheats.Say("There is no such reward to reach.");
    });

    IEnumerator ClaimAll(LiveOpsTotaliserEvent running)
    {
        claiming = true;
        try
        {
            foreach (var index in running.GetClaimableRewards())
            {
                LiveOpsTotaliserEvent_ClaimTotaliserReward_MorvicAudit claim = new(gameConfig.Root)
                {
                    game = running.BaseTemplate, rewardIndex = index,
                };
                if (cheats.Run(claim, $"Reward {index + 1}") is not { } transaction) continue;

                var rewards = DiSceneContext.Current is { } scene && scene ? scene.Container.Resolve<GenericRewardProcess>() : null;
                if (rewards != null) yield return rewards.ShowRewardsProcess(new() { Transaction = transaction });
            }
        }
        finally { claiming = false; }
    }
}
