using System.Collections;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Screens.Home;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Season;

/// <summary>The season: its levels, and what each gives. What was reached since the last visit is shown first, level by level.</summary>
public sealed class SeasonDialog : UIDialog, Season_LevelsFiller.InteractionController
{
    const float SecondsPerLevel = 0.6f, LongestWay = 4;

    [Inject] readonly UserSeasons userSeasons = null!;
    [Inject] readonly UserRoosters userRoosters = null!;
    [Inject] readonly SeasonsFrontEnd seasonsFrontEnd = null!;
    [Inject] readonly PremiumSeasonPassShopSystem premiumSeasonPassShopSystem = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly IMorvicClient morvicClient = null!;

    [Authored] SeasonElement passElement = null!;
    [Authored] SeasonLevelProgressBar progressBar = null!;
    [Authored] Season_LevelsFiller levelsFiller = null!;
    [Authored] SeasonDialogStickyElement nextRewardStickyElement = null!;
    [Authored] UIButton purchasePremiumButton = null!;
    [Authored] UIButton[] closeButtons = [];
    [Authored] FlowMotion expiringSoonAni = null!;

    public float ShownLevel { get; private set; }

    float ReachedLevel => GetLevelAt(userSeasons.SeasonPoints);

    [Inject]
    void Listen()
    {
        closeButtons.TryAddListener(CloseIfOpen);
        purchasePremiumButton.AddListener(OnPurchasePremiumPressed);
    }

    protected override IEnumerator TransitionIn()
    {
        ShownLevel = FindLastSeenLevel();
        Refresh();
        levelsFiller.Refresh(this);
        levelsFiller.GoToLevel(ShownLevel == ReachedLevel && userSeasons.FindFirstUnclaimedLevel() is { } waiting ? waiting.LevelIndex : (int)ShownLevel);
        yield return base.TransitionIn();
        yield return PlayAllLevelUpAnimations();
        if (seasonsFrontEnd.TryMarkSeenExpiringSoonAlert()) expiringSoonAni.PlayFromStart();
    }

    protected override void OnTransitionOutComplete()
    {
        base.OnTransitionOutComplete();
        levelsFiller.Clear();
        nextRewardStickyElement.Clear();
        playSongScreenController.ShowPostTransitionPopupsIfNotAlready();
    }

    /// <summary>Where the player was when they last looked.</summary>
    float FindLastSeenLevel()
    {
        for (var i = 1; i <= userSeasons.LevelIndex; i++)
            if (userSeasons.GetIsNewLevel(i)) return i - 1;
        return ReachedLevel;
    }

    float GetLevelAt(int points)
    {
        var level = userSeasons.FindLevelIndexForPoints(points);
        int from = userSeasons.GetPointsRequiredForIndex(level), length = userSeasons.GetPointsRequiredForIndex(level + 1) - from;
        return length < 1 ? level : level + (points - from) / (float)length;
    }

    float GetPointsAt(float level) =>
        float.Lerp(userSeasons.GetPointsRequiredForIndex((int)level), userSeasons.GetPointsRequiredForIndex(Math.Min((int)level + 1, userSeasons.MaxLevelIndex)), level % 1);

    void Refresh()
    {
        if (!this) return;
        passElement.Refresh();
        progressBar.Draw(GetPointsAt(ShownLevel));
        purchasePremiumButton.Object.Active = premiumSeasonPassShopSystem.GetActiveShopItem() != null;
        levelsFiller.RefreshActiveElements();
    }

    IEnumerator PlayAllLevelUpAnimations()
    {
        var (from, to) = (ShownLevel, ReachedLevel);
        if (from >= to) yield break;
        using var inputLock = eventBus.LockInteraction("SeasonPassDialog.PlayAllLevelUpAnimations");
        progressBar.SetFilling(true);
        for (var passed = 0f; ShownLevel < to; passed += Time.Delta)
        {
            yield return null;
            ShowWayTo(Math.Min(to, from + passed * Math.Max(1 / SecondsPerLevel, (to - from) / LongestWay)));
        }
        progressBar.SetFilling(false);
        var news = UserSeasons.GetAnyNewSeasonLevelRoosterWildcardQuery();
        if (userRoosters.Contains(news)) morvicClient.Execute(new MarkSeenRooster_MorvicAudit(gameConfig!.Root) { query = news.Query!, openEnded = news.OpenEnded });
        Refresh();
    }

    void ShowWayTo(float level)
    {
        var before = (int)ShownLevel;
        ShownLevel = level;
        levelsFiller.ShowPlace(level);
        progressBar.Draw(GetPointsAt(level));
        foreach (var row in levelsFiller.ActiveElements)
            if (row.Config is { } shown && shown.LevelIndex > before && shown.LevelIndex <= level) row.PlayLevelCompleted();
            else row.ShowWay();
        if ((int)level > before) eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.SeasonLevelUnlockScroll));
    }

    public void OnRewardSelected(Season_LevelRewardElement reward)
    {
        if (reward.Status == UserSeasons.LevelStatus.CanClaim)
        {
            seasonsFrontEnd.ClaimLevel(reward.LevelRewardPointer, reward.Rect, Refresh);
            Refresh();
        }
        else if (reward.LevelRewardPointer.RewardType == UserSeasons.RewardType.Premium && !userSeasons.PremiumPassActive) OnPurchasePremiumPressed();
    }

    public void OnSkipLevelClicked() => seasonsFrontEnd.ShowBuyLevelDialog(() => coroutineRunner.StartCoroutine(PlayAllLevelUpAnimations()));

    void OnPurchasePremiumPressed()
    {
        if (premiumSeasonPassShopSystem.GetActiveShopItem() is not { } pass) return;
        screenManager!.RequestScreen<ShopItemDetailsDialog>(dialog =>
        {
            if (!dialog || !dialog.CanEnter()) return;
            dialog.Setup(pass);
            dialog.Enter();
        });
    }

    void CloseIfOpen()
    {
        if (CanClose()) Close();
    }
}
