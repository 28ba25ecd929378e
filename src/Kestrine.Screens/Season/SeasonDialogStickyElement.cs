using System.Collections;

namespace Kestrine.Screens.Season;

/// <summary>Shows the next special reward that is further down than the visible levels. Tapping it scrolls to its level.</summary>
public sealed class SeasonDialogStickyElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;

    [Authored] Season_LevelRewardElement rewardElement = null!;
    /// <summary>A larger area that can be tapped. If null, only the reward itself can be tapped.</summary>
    [Authored] UIButton? button = null;
    [Authored] Season_LevelsFiller levelsFiller = null!;
    [Authored] TamberText tierLabel = null!;
    [Authored] SceneObject visuals = null!;
    /// <summary>The background and the lock of rewards that require the pass, as in the pass's column of the list.</summary>
    [Authored] SceneObject passCard = null!, passLock = null!;
    [Authored] FlowMotion animateIn = null!, animateOut = null!;
    /// <summary>How long it takes to scroll to the reward, in seconds.</summary>
    [Authored] float ScrollLerpDuration = 1;

    /// <summary>The special reward of each level, or null if the level has none. The list is created each time the dialog opens.</summary>
    UserSeasons.LevelRewardPointer?[]? specials;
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

    /// <summary>Resets the element, so that the dialog can be opened again.</summary>
    public void Clear()
    {
        change?.Stop();
        specials = null;
        shownLevel = -1;
        rewardElement.Clear();
        visuals.Active = false;
    }

    protected override void OnLateUpdate()
    {
        passLock.Active = !userSeasons.PremiumPassActive;
        var lowest = Math.Max(levelsFiller.FindLastVisibleLevel(), userSeasons.LevelIndex);
        specials ??= [.. Enumerable.Range(0, userSeasons.ActivePassLevels.Length).Select(FindSpecial)];
        var next = Array.FindIndex(specials, Math.Min(lowest + 1, specials.Length), static special => special != null);
        if (next == shownLevel) return;
        shownLevel = next;
        change?.Stop();
        change = StartRoutine(ChangeTo(next));
    }

    UserSeasons.LevelRewardPointer? FindSpecial(int index)
    {
        var level = userSeasons.GetLevelAtIndex(index)!;
        return level.premiumRewardIsInteresting && IsStillThere(UserSeasons.RewardType.Premium, out var special)
            || level.freeRewardIsInteresting && IsStillThere(UserSeasons.RewardType.Free, out special) ? special : null;

        // If the player already has a special reward, it may have been replaced by a few gems, which aren't special.
        bool IsStillThere(UserSeasons.RewardType type, out UserSeasons.LevelRewardPointer pointer)
        {
            pointer = userSeasons.CreateRewardPointer(index, type);
            var shown = userSeasons.FindRewardToShow(pointer);
            return shown is not CurrencyRewardTemplate || shown == pointer.GetReward();
        }
    }

    IEnumerator ChangeTo(int next)
    {
        animateIn.Skip();
        if (visuals.Active) yield return animateOut.PlayCoroutine(SequenceEventActions.PlayFromStart);
        visuals.Active = next >= 0;
        if (next < 0) yield break;
        var special = specials![next]!.Value;
        rewardElement.Setup(special);
        passCard.Active = special.RewardType == UserSeasons.RewardType.Premium;
        tierLabel.SetLoc(TamberLang.GetTranslator("season-next-reward").Bind("level", next + 1));
        animateOut.RestoreToOriginalState();
        animateIn.PlayFromStart();
    }
}
