using System.Collections;

namespace Kestrine.Screens.Season;

/// <summary>The next big reward that lies further down than one can see. A tap goes there.</summary>
public sealed class SeasonDialogStickyElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] Season_LevelRewardElement rewardElement = null!;
    /// <summary>Where more than the reward itself can be tapped.</summary>
    [Authored] UIButton? button = null;
    [Authored] Season_LevelsFiller levelsFiller = null!;
    [Authored] TamberText tierLabel = null!;
    [Authored] SceneObject visuals = null!;
    [Authored] FlowMotion animateIn = null!, animateOut = null!;
    /// <summary>In seconds.</summary>
    [Authored] float ScrollLerpDuration = 1;

    int shownLevel = -1;
    Routine? change;

    protected override void OnCreated()
    {
        rewardElement.Selected += _ => HandleSelected();
        button.TryAddListener(HandleSelected);
        visuals.Active = false;
    }

    public void HandleSelected()
    {
        if (shownLevel >= 0) levelsFiller.ScrollToLevel(shownLevel, ScrollLerpDuration);
    }

    /// <summary>The next opening begins anew.</summary>
    public void Clear()
    {
        change?.Stop();
        shownLevel = -1;
        rewardElement.Clear();
        visuals.Active = false;
    }

    protected override void OnLateUpdate()
    {
        var lowest = Math.Max(levelsFiller.FindDeepestLevelInSight(), userSeasons.LevelIndex);
        var next = Array.FindIndex(
            userSeasons.ActivePassLevels, Math.Min(lowest + 1, userSeasons.ActivePassLevels.Length),
            static level => level.freeRewardIsInteresting || level.premiumRewardIsInteresting);
        if (next == shownLevel) return;
        shownLevel = next;
        change?.Stop();
        change = StartRoutine(ChangeTo(next));
    }

    IEnumerator ChangeTo(int next)
    {
        animateIn.Skip();
        if (visuals.Active) yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
        visuals.Active = next >= 0;
        if (next < 0) yield break;
        var isPremium = userSeasons.GetLevelAtIndex(next)!.premiumRewardIsInteresting;
        rewardElement.Setup(
            userSeasons.CreateRewardPointer(next, isPremium ? UserSeasons.RewardType.Premium : UserSeasons.RewardType.Free));
        tierLabel.SetLoc(TamberLang.GetTranslator("season-next-reward").Bind("level", next + 1));
        animateOut.RestoreToOriginalState();
        animateIn.PlayFromStart();
    }
}
