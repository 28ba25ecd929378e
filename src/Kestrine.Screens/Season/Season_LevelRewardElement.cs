using Kestrine.Screens.Rewards;
using static Kestrine.Rules.Seasons.UserSeasons;

namespace Kestrine.Screens.Season;

/// <summary>One reward of the season, and whether the player can have it.</summary>
public sealed class Season_LevelRewardElement : UIElement
{
    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;

    [Authored] RewardElement rewardElement = null!;
    /// <summary>Claims the reward, or shows its details if it can't be claimed.</summary>
    [Authored] UIButton? button = null;
    /// <summary>Always shows the reward's details.</summary>
    [Authored] UIButton? detailsButton = null;
    /// <summary>The area that the details point at. Null for the whole element.</summary>
    [Authored] UIRect? detailPointerArea = null;
    [Authored] SceneObject? claimable = null, claimed = null;
    /// <summary>Shown if the player already owns all that the reward could give.</summary>
    [Authored] SceneObject? notAvailable = null;
    /// <summary>Has the states "notReached", "notAvailable", "claimable" and "claimed".</summary>
    [Authored] FlowMultiToggle? state = null;
    [Authored] CanvasGroup? visuals = null;
    [Authored] float claimedAlpha = 0.4f;
    /// <summary>Played when the screen shows that the reward's level has been reached.</summary>
    [Authored] FlowMotion? unlockedAni = null;

    (LevelRewardPointer Pointer, bool IsClaimed, bool IsReplaced) drawn;

    public LevelRewardPointer LevelRewardPointer => drawn.Pointer;
    /// <summary>The reward on show. It may replace one that the player already owns.</summary>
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
    /// False for a level that the player has just reached, until the way to it has been shown: it still looks like the levels ahead.
    /// </param>
    public void Setup(LevelRewardPointer pointer, bool isReachedYet = true)
    {
        var reward = pointer.GetReward();
        Object.Active = reward != null;
        if (reward == null) return;

        var shown = seasonsFrontEnd.FindRewardToShow(pointer) ?? reward;
        var next = (pointer, userSeasons.HasClaimed(pointer), shown != reward);
        // A random song is pictured by one that the player doesn't have yet, so its picture may have changed.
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

    /// <summary>For banners that show the season's level.</summary>
    public void UpdateCallingCardLevel(int newLevel) => rewardElement.UpdateCallingCardLevel(newLevel);
}
