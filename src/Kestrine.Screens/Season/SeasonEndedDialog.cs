using System.Collections;
using Kestrine.Screens.Rewards;

namespace Kestrine.Screens.Season;

/// <summary>A season is over: what the player has reached and not claimed is given to them now.</summary>
public sealed class SeasonEndedDialog : UIDialog, IBackButtonHandler
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] SeasonElement passElement = null!;
    [Authored] TamberText endedTxt = null!, explanation = null!;
    [Authored] UIButtonText collectButton = null!;
    [Authored] RewardElement rewardTemplate = null!;
    /// <summary>One of "hasRewards", "hasNoRewards" and "claiming".</summary>
    [Authored] FlowMultiToggle? state = null;

    readonly List<RewardElement> spawnedRewards = [];

    [Inject]
    void Listen() => AddExits(() => StartRoutine(ClaimAllRewardsAndClose()), collectButton);

    protected override IEnumerator TransitionIn()
    {
        passElement.Refresh();
        var number = TamberLang.GetTranslator("season-number").Bind("seasonNum", userSeasons.ActiveSeason?.seasonNumber ?? 0).ToString();
        endedTxt.SetLoc(TamberLang.GetTranslator("season-ended-title").Bind("seasonSubtitle", number)
            .Bind("seasonTitle", SeasonElement.GetLocalisedName(userSeasons.ActiveSeason)));
        var rewards = userSeasons.GetAllClaimableRewards();
        explanation.SetLoc(rewards.Count > 0 ? "season-ended-rewards" : "season-ended-nothing");
        collectButton.SetLoc(rewards.Count > 0 ? "season-collect-all" : "season-next");
        collectButton.Interactable = true;
        SetState(rewards.Count > 0 ? "hasRewards" : "hasNoRewards");
        DrawRewards(rewards);
        return base.TransitionIn();
    }

    void SetState(string current)
    {
        if (!state) return;
        foreach (var name in (string[])["hasRewards", "hasNoRewards", "claiming"]) state[name] = name == current;
    }

    void DrawRewards(List<UserSeasons.LevelRewardPointer> claimableRewards)
    {
        foreach (var element in spawnedRewards) element.Object.Destroy();
        spawnedRewards.Clear();
        List<RewardTemplateWrapper> stacks = [];
        foreach (var pointer in claimableRewards) pointer.GetReward()!.AddToWrappers(stacks, collate: true);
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
        collectButton.Interactable = false;
        SetState("claiming");
        yield return seasonsFrontEnd.ClaimAllRewardsTask();
        Close();
    }

    /// <summary>There is one way on.</summary>
    public bool OnBackButton()
    {
        collectButton.OnTapped();
        return true;
    }
}
