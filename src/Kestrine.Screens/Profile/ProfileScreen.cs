using System.Collections;
using Kestrine.Game.Social;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Players;
using Kestrine.Screens.Journey;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shop;

namespace Kestrine.Screens.Profile;

/// <summary>The player's own profile: their card, what they have done, and the way to the star road and to another name.</summary>
public sealed class ProfileScreen : UIDialog
{
    [Inject] readonly ProfileStatsDataProvider profileDataProvider = null!;
    [Inject] readonly SocialLeaderboards leaderboards = null!;
    [Inject] readonly LeaderboardNaming leaderboardNaming = null!;
    [Inject] readonly SocialPlayers socialPlayers = null!;
    [Inject] readonly IMorvicAnalytics analytics = null!;
    [Inject] readonly PlayerNameChangeScreenController playerNameChangeScreenController = null!;
    [Inject] readonly PlayerNameChangeSystem playerNameChangeSystem = null!;
    [Inject] readonly PlayerNameChangeShopSystem playerNameChangeShopSystem = null!;
    [Inject] readonly StarMilestonesScreenController starMilestonesScreenController = null!;

    [Authored] ProfileElement profileElement = null!;
    [Authored] ProfileStatsElement statsUi = null!;
    [Authored] UIButton copyIdBtn = null!, changeNameButton = null!, journeyButton = null!;
    [Authored] UIButton[] closeButtons = [];

    [Inject]
    void Listen()
    {
        closeButtons.TryAddListener(() =>
        {
            if (CanClose()) Close();
        });
        copyIdBtn.AddListener(CopyTag);
        socialPlayers.User.Changed.Add(_ => ShowTagButton(), this);
        ShowTagButton();
        changeNameButton.AddListener(ChangeName);
        journeyButton.AddListener(() => coroutineRunner.StartCoroutine(starMilestonesScreenController.ShowCoroutine()));
    }

    protected override IEnumerator TransitionIn()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlayProfileAppear));
        profileElement.Setup(socialPlayers.User);
        statsUi.Setup(profileDataProvider.UpdateUserStatsData());
        foreach (var type in new[] { BeatmapVariantType.Regular, BeatmapVariantType.Promode })
            leaderboards.TryLoadNext(leaderboardNaming.GetGlobalLeaderboardInfo(type, friendsOnly: false), targetTotalListCount: 1, _ =>
            {
                if (this) statsUi.RefreshGlobalRanks();
            });
        return base.TransitionIn();
    }

    protected override IEnumerator TransitionOut()
    {
        eventBus.Fire(new PostAudioTrigger(gameConfig!.Audio.UIOverlayProfileDisappear));
        return base.TransitionOut();
    }

    /// <summary>Players without a name have no tag to copy.</summary>
    void ShowTagButton() => copyIdBtn.Object.Active = socialPlayers.User.Name.Length > 0;

    void CopyTag()
    {
        var tag = socialPlayers.User.UniqueName!;
        Clipboard.Text = tag;
        analytics.Track(new MorvicAnalyticEvent("social.copy_tag").Add("copy_source", "profile"));
        screenManager!.RequestScreen<WarningPopup>(popup =>
        {
            if (!popup) return;
            popup.Setup(TamberLang.GetTranslator("menu-profile-copiedtag").Bind("name", tag));
            popup.Enter();
        });
    }

    /// <summary>Without a name change left, the player is shown what one costs.</summary>
    void ChangeName()
    {
        if (playerNameChangeScreenController.CanTakeNameNow)
            coroutineRunner.StartCoroutine(playerNameChangeScreenController.ShowCoroutine());
        else if (playerNameChangeSystem.CanChangeName() && playerNameChangeShopSystem.GetActiveShopItem() is { } offer)
            screenManager!.RequestDialog<ShopItemDetailsDialog>(dialog => dialog.Setup(offer));
    }
}
