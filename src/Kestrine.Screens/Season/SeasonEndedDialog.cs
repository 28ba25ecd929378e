/*
 * Fills its texts and reward elements in `TransitionIn`, before the base transition starts, from
 * the rewards that are claimable at that moment. The collect button, the close buttons and the
 * back button all lead to `ClaimAllRewardsAndClose`, which waits for the claim, leaves the season
 * and only then closes the dialog. The claim covers whatever `SeasonsFrontEnd` collects, not the
 * list that was drawn.
 */
using System.Collections;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>Tells the player that the season has ended, and gives them all rewards that they haven't claimed yet.</summary>
public sealed class SeasonEndedDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] SeasonElement? passElement = null;
    [Authored] TamberText? endedTxt = null;
    [Authored] TamberText? explanation = null;
    [Authored] UIButtonText? collectButton = null;
    /// <summary>Buttons that close the dialog. They collect the rewards, too.</summary>
    [Authored] UIButton[] closeButtons = [];
    [Authored] RewardElement? rewardTemplate = null;
    /// <summary>Has the states "hasRewards", "hasNoRewards" and "claiming", one of which is on.</summary>
    [Authored] FlowMultiToggle? state = null;

    readonly List<RewardElement> spawnedRewards = [];

    /// <summary>
    /// The collect button comes first if there is one, since `OnBackButton` taps the first entry.
    /// </summary>
    UIButton[] CollectButtons => collectButton ? [collectButton, .. closeButtons] : closeButtons;

    [Inject]
    void Listen() => AddExits(() => StartRoutine(ClaimAllRewardsAndClose()), CollectButtons);

    protected override IEnumerator TransitionIn()
    {
        if (passElement) passElement.Refresh();
        // Without an active season the number is an empty text, so the title can still be bound.
        var number = userSeasons.ActiveSeason is { } season
            ? TamberLang.GetTranslator("season-number").Bind("seasonNum", season.seasonNumber).ToString() : "";
        UIUtils.TrySetLoc(endedTxt, TamberLang.GetTranslator("season-ended-title").Bind("seasonSubtitle", number)
            .Bind("seasonTitle", SeasonElement.GetLocalisedName(userSeasons.ActiveSeason)));

        var rewards = userSeasons.GetAllClaimableRewards();
        if (explanation)
        {
            // `LevelIndex` counts from 0, and is negative before the first level. With no rewards
            // left, index 4 gives "season-ended-claimed" with level 5, and index -1 gives
            // "season-ended-nothing".
            var text = rewards.Count > 0 ? "season-ended-rewards"
                : userSeasons.LevelIndex >= 0 ? "season-ended-claimed"
                : "season-ended-nothing";
            explanation.SetLoc(TamberLang.GetTranslator(text).Bind("level", userSeasons.LevelIndex + 1));
        }

        if (collectButton) collectButton.SetLoc(rewards.Count > 0 ? "season-collect-all" : "season-next");
        // Undoes the disabling in `ClaimAllRewardsAndClose`, in case the same instance is shown
        // again.
        EnableCloseButtons(true);
        SetState(rewards.Count > 0 ? "hasRewards" : "hasNoRewards");
        DrawRewards(rewards);
        return base.TransitionIn();
    }

    void EnableCloseButtons(bool enable)
    {
        foreach (var button in CollectButtons) button.Interactable = enable;
    }

    void SetState(string current)
    {
        if (!state) return;
        foreach (var name in (string[])["hasRewards", "hasNoRewards", "claiming"]) state[name] = name == current;
    }

    void DrawRewards(List<UserSeasons.LevelRewardPointer> claimableRewards)
    {
        if (!rewardTemplate) return;
        // Removes the copies of an earlier call, which would otherwise stay beside the new ones.
        foreach (var element in spawnedRewards) element.Object.Destroy();
        spawnedRewards.Clear();
        List<RewardTemplateWrapper> stacks = [];
        // Pointers without a reward to show are skipped. The others are collated, so there can be
        // fewer elements than claimable rewards.
        foreach (var pointer in claimableRewards) userSeasons.FindRewardToShow(pointer)?.AddToWrappers(stacks, collate: true);
        // The template is active only while it is copied, so that the copies are visible and it
        // isn't.
        rewardTemplate.Object.Active = true;
        foreach (var stack in stacks)
        {
            var element = vantorFactory.InstantiateFromPrefab(rewardTemplate, rewardTemplate.Object.Parent)!;
            element.Setup(stack);
            spawnedRewards.Add(element);
        }
        rewardTemplate.Object.Active = false;
    }

    IEnumerator ClaimAllRewardsAndClose()
    {
        // Runs before the first wait, so that the buttons are already off while the claim is in
        // progress.
        EnableCloseButtons(false);
        SetState("claiming");
        yield return seasonsFrontEnd.ClaimAllRewardsTask();
        seasonsFrontEnd.LeaveSeason();
        Close();
    }

    /// <summary>The back button collects the rewards, too, since there is no other way to continue.</summary>
    public bool OnBackButton()
    {
        // Without any button nothing is tapped, but the result is still true.
        if (CollectButtons is [var first, ..]) first.OnTapped();
        return true;
    }
}
