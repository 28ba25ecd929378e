using Kestrine.Screens.Rewards;
using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Screens.Season;

/// <summary>Shows a reward of the season, and whether the player can claim it.</summary>
public sealed class Season_LevelRewardElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] RewardElement rewardElement = null!;
    /// <summary>Claims the reward, or shows its details if it can't be claimed.</summary>
    [Authored] UIButton? button = null;
    /// <summary>Shows the reward's details, even if it can be claimed.</summary>
    [Authored] UIButton? detailsButton = null;
    /// <summary>The area to which the bubble with the details points. If null, it points to the whole element.</summary>
    [Authored] UIRect? detailPointerArea = null;
    [Authored] SceneObject? claimable = null, claimed = null;
    /// <summary>Visible if the player already owns everything that the reward could give.</summary>
    [Authored] SceneObject? notAvailable = null;
    /// <summary>Has the states "notReached", "notAvailable", "claimable" and "claimed".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] CanvasGroup? visuals = null;
    [Authored] float claimedAlpha = 0.4f;
    /// <summary>Played when the player sees that they have reached the reward's level.</summary>
    [Authored] FlowMotion? unlockedAni = null;

    (LevelRewardPointer Pointer, bool IsClaimed, bool IsReplaced) drawn;

    public LevelRewardPointer LevelRewardPointer => drawn.Pointer;
    /// <summary>The visible reward. It may be a replacement for one that the player already owns.</summary>
    public BaseRewardTemplate? Reward { get; private set; }
    public LevelStatus Status { get; private set; }
    public UIRect DetailPointerArea => detailPointerArea ? detailPointerArea : Rect;

    public event Action<Season_LevelRewardElement>? Selected, DetailsAskedFor;

    protected override void OnCreated()
    {
        button.TryAddListener(() => Selected?.Invoke(this));
        detailsButton.TryAddListener(() => DetailsAskedFor?.Invoke(this));
    }

    /// <param name="isReachedYet">
    /// Whether the player has already seen that they reached the level. If not, it looks like a level that they haven't reached.
    /// </param>
    public void Setup(LevelRewardPointer pointer, bool isReachedYet = true)
    {
        var reward = pointer.GetReward();
        Object.Active = reward != null;
        if (reward == null) return;

        var shown = seasonsFrontEnd.FindRewardToShow(pointer) ?? reward;
        var next = (pointer, userSeasons.HasClaimed(pointer), shown != reward);
        // A random song is represented by the cover of a song that the player doesn't have yet, so the picture may have changed.
        if (next != drawn || shown is SeasonSongRewardTemplate)
        {
            Reward = shown;
            rewardElement.Setup(shown);
        }
        drawn = next;

        Status = isReachedYet ? userSeasons.GetPassLevelStatus(pointer) : LevelStatus.NotReached;
        var canBeHad = userSeasons.CanClaimReward(reward, includeReplacement: true);
        GameObjectUtils.SetActiveIfExists(claimable, Status == LevelStatus.CanClaim && canBeHad);
        GameObjectUtils.SetActiveIfExists(notAvailable, Status != LevelStatus.Claimed && !canBeHad);
        GameObjectUtils.SetActiveIfExists(claimed, Status == LevelStatus.Claimed);
        if (button) button.ComesLast = Status != LevelStatus.CanClaim || !canBeHad;

        if (state)
        {
            state["notReached"] = Status == LevelStatus.NotReached && canBeHad;
            state["notAvailable"] = Status != LevelStatus.Claimed && !canBeHad;
            state["claimable"] = Status == LevelStatus.CanClaim && canBeHad;
            state["claimed"] = Status == LevelStatus.Claimed;
        }
        if (visuals) visuals.Alpha = Status == LevelStatus.Claimed || !canBeHad ? claimedAlpha : 1;
    }

    public void Clear()
    {
        drawn = default;
        Reward = null;
        rewardElement.Clear();
    }

    public void PlayUnlocked()
    {
        if (unlockedAni && Status == LevelStatus.CanClaim) unlockedAni.PlayFromStart();
    }

    /// <summary>Updates a banner that displays the season's level.</summary>
    public void UpdateCallingCardLevel(int newLevel) => rewardElement.UpdateCallingCardLevel(newLevel);
}
