/*
 * Drives the reward pop-ups of the home screen from the reward step to the last closed dialog. A
 * test adds rewards to a transaction, or sends them with a command, then asks home to show them
 * and runs the game until the expected dialog opens. It then presses buttons or goes back until
 * home is free again. The order matters: the rewards must exist before home is asked. Several
 * tests end by checking that no unseen step is left, since home would show such a step again.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Widgets.Currencies;
using Kestrine.Rules.Cosmetics;
using Kestrine.Rules.Giving;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Home;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Kestrine.Screens.Season;

namespace Kestrine.Screens.Tests;

/// <summary>Several rewards that are shown in a row, and buttons that are tapped twice.</summary>
public sealed class RewardStepsTests : MenusTest
{
    static Quillon.Serialisation.TesselRoot Root => Config.GameConfig.Root;
    static CurrencyDefinition Gems => Config.GameConfig.CommonCurrencies.HardCurrency!;
    /// <summary>
    /// Each read makes a new reward template around the configured box labelled "song", so a test
    /// can give three boxes by naming the property three times. A configuration without that label
    /// makes First throw.
    /// </summary>
    static BaseRewardTemplate SongBox =>
        new GachaBoxRewardTemplate(Root) { GachaBox = Config.GameConfig.GachaBoxTemplates.First(static box => box.idLabel == "song") };

    /// <summary>
    /// Puts the rewards into one transaction, in the given order, and completes it only after the
    /// last one has been added. The null passed for each reward is its parent step, so none of them
    /// is a child of another. Tests that need a child step build their transaction themselves.
    /// </summary>
    void Give(params BaseRewardTemplate[] rewards)
    {
        var system = Session<IRewardSystem>();
        var transaction = system.CreateTransaction(RewardSource.ClaimableReward);
        foreach (var reward in rewards) system.AddRewardFromTemplate(reward, transaction, null);
        transaction.Complete();
    }

    /// <summary>
    /// Only starts the showing of unseen rewards. The dialogs open in later frames, so callers have
    /// to wait with Until before they look for one.
    /// </summary>
    void ShowAtHome() => Menus<PlaySongScreenController>().ShowPostTransitionPopupsIfNotAlready();

    [Fact]
    public void Messages_that_come_with_rewards_are_shown()
    {
        // The first entry has a message and gems, the second only a message. They take different
        // routes: a message with rewards opens the claim dialog, a message alone the plain
        // information dialog.
        Session<ClaimableRewardCmds>().Cmd_RewardRewards([
            new(Root) { message = "Thank you", rewards = [new CurrencyRewardTemplate(Root) { Currency = Gems, Amount = 20 }] },
            new(Root) { message = "No more than that" },
        ]);
        ShowAtHome();
        Until(IsOpen<PromoRewardClaimDialog>);
        Assert.Contains(Find<PromoRewardClaimDialog>().Object.GetAllInChildren<TamberText>(), static text => text.Text == "Thank you");
        Press(Find<PromoRewardClaimDialog>().Object, "Claim");
        Until(IsOpen<InfoPopupDialog>);
        Assert.Contains(Find<InfoPopupDialog>().Object.GetAllInChildren<TamberText>(), static text => text.Text == "No more than that");
        // Later pop-ups may follow the message, so each check closes what is open and then asks
        // whether home is free.
        Until(() =>
        {
            CloseHomePopup();
            return IsHome();
        });
        // A step that stayed unseen here would bring its dialog back the next time home looks for
        // rewards.
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    /// <summary>In the shipped configuration, coins for a record box have no screen of their own: they are only shown in the box.</summary>
    [Fact]
    public void Coins_for_a_record_box_are_announced_if_a_screen_for_them_is_configured()
    {
        var screens = Config.GameConfig.UIConfig.Screens;
        // Lends the generic reward screen to the slot for box coins, which makes home announce the
        // coins with a screen that the test can find by its type.
        screens.CampaignGachaBoxSlotRewardScreen = screens.GenericRewardScreen;
        Give(new CurrencyRewardTemplate(Root) { Currency = Config.GameConfig.CommonCurrencies.SoftCurrency, Amount = 7 });
        ShowAtHome();
        GenericRewardScreen? screen = null;
        // The assignment is also the condition: the wait ends when the search returns a screen,
        // and that screen is then kept for the checks below.
        Until(() => screen = FindOpen<GenericRewardScreen>());
        Assert.Contains(screen!.Object.GetAllInChildren<TamberText>(), static text => text.Text.Contains('7'));
        Press(screen.Object, "Continue");
        Until(IsHome);
    }

    /// <summary>
    /// The currency bar has no counter for changes of music preference, so a message announces them. If the game is closed before the
    /// player has read the message, it is shown again.
    /// </summary>
    [Fact]
    public void A_message_announces_a_gained_change_of_music_preferences()
    {
        // Replaces the three texts in every language, so the result doesn't depend on the language
        // in use. The title becomes "title [count]", the description "desc [count]" and the button
        // "Lovely", which has no placeholder.
        foreach (var part in (string[])["title", "desc", "btn"])
            foreach (var language in Config.LangConfig.GetTranslationById("change-music-preference-reward-" + part)!.translations)
                language.value = part == "btn" ? "Lovely" : part + " [count]";
        var tastes = Config.GameConfig.CommonCurrencies.MusicPreferenceChangeCurrency;
        Session<ClaimableRewardCmds>().Cmd_RewardRewards(
            [new(Root) { message = "Try jazz", rewards = [new CurrencyRewardTemplate(Root) { Currency = tastes, Amount = 1 }] }]);
        ShowAtHome();
        Until(IsOpen<InfoPopupDialog>);
        Assert.Contains(Find<InfoPopupDialog>().Object.GetAllInChildren<TamberText>(), static text => text.Text == "Try jazz");
        Press(Find<InfoPopupDialog>().Object, "Ok");
        // The message before and the announcement now use the same dialog class. Waiting for the
        // class alone could catch the first dialog while it is still closing, so the button's text
        // tells them apart.
        Until(() => IsOpen<InfoPopupDialog>()
            && Find<InfoPopupDialog>().Object.GetAllInChildren<TamberText>().Any(static text => text.Text == "Lovely"));
        // The placeholder is filled with the number of changes the player now owns, not with the
        // amount of this reward. If the player owned 2 before, the title has to read "title 3".
        var left = Session<UserCurrencies>().MusicPreferenceChangeCurrencyAmount;
        Assert.Equal(
            [$"title {left}", $"desc {left}", "Lovely"],
            Find<InfoPopupDialog>().Object.GetAllInChildren<TamberText>().Select(static text => text.Text));
        // The step must stay unseen while the dialog is open and become seen only through the
        // button. That is what brings the message back if the game is closed too early.
        Assert.NotEmpty(Session<UserTransactions>().GetUnseenSteps<CurrencyTransactionStep>());
        Press(Find<InfoPopupDialog>().Object, "Ok");
        Until(IsHome);
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    [Fact]
    public void A_gained_name_change_is_announced_once()
    {
        var names = Config.GameConfig.CommonCurrencies.PlayerNameChangeCurrency!;
        Session<ClaimableRewardCmds>().Cmd_RewardRewards(
            [new(Root) { rewards = [new CurrencyRewardTemplate(Root) { Currency = names, Amount = 1 }] }]);
        ShowAtHome();
        var shown = 0;
        var wasOpen = false;
        Until(() =>
        {
            // Three dialogs could announce the name change, and the test accepts whichever
            // appears, as long as there is just one announcement.
            var isOpen = IsOpen<PlayerNameChange_GiftDialog>() || IsOpen<PromoRewardClaimDialog>() || IsOpen<GenericRewardScreen>();
            // Counts only the change from closed to open, because the same dialog is met in many
            // checks. The sequence closed, open, open, closed, open would count as 2. The state is
            // read before the pop-up is closed, so a dialog is counted even if it closes at once.
            if (isOpen && !wasOpen) shown++;
            wasOpen = isOpen;
            CloseHomePopup();
            return IsHome();
        });
        Assert.Equal(1, shown);
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    [Fact]
    public void Currency_from_a_box_flies_to_the_bar_after_the_box_has_closed()
    {
        var system = Session<IRewardSystem>();
        // Adding a reward returns the transaction, in which the box's step can then be looked up.
        // The gems are added with that step as their parent, which marks them as content of the
        // box.
        var transaction = system.AddRewardFromTemplate(SongBox, system.CreateTransaction(RewardSource.ClaimableReward), null);
        var box = transaction.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any);
        system.AddRewardFromTemplate(new CurrencyRewardTemplate(Root) { Currency = Gems, Amount = 20 }, transaction, box).Complete();
        ShowAtHome();
        Until(IsOpen<OpenCaseFlow>);
        // While the box is open, the bar has to stand still. The gems may fly only after the
        // player has accepted what was in the box.
        Assert.False(Find<CurrencyHUD>().AnimatingCurrency);
        // Accepts the box's content again and again, as a box can need several taps, and stops as
        // soon as the currency bar is seen moving.
        Until(() =>
        {
            AcceptFromBox();
            return Find<CurrencyHUD>().AnimatingCurrency;
        });
        Until(IsHome);
        Assert.Empty(Session<UserTransactions>().GetAllUnseenSteps());
    }

    /// <summary>In bundles, the song's transaction step is a child of the cards' step.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_song_that_comes_with_cards_is_revealed_after_them(bool under)
    {
        var song = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First();
        var system = Session<IRewardSystem>();
        CardRewardTemplate cards = new(Root) { card = Config.GameConfig.Cards.First(static card => card.currency == Gems), amount = 1 };
        var transaction = system.AddRewardFromTemplate(cards, system.CreateTransaction(RewardSource.ClaimableReward), null);
        // The cards were added first, so RawSteps[0] is their step. With true the song hangs below
        // it, with false it stands beside it, and both arrangements must end in the same way.
        system.AddRewardFromTemplate(
            new BeatmapRewardTemplate(Root) { Beatmap = song }, transaction, under ? transaction.RawSteps[0] : null).Complete();
        ShowAtHome();
        Until(() =>
        {
            AcceptFromBox();
            return IsHome();
        });
        // Find also returns the flow after it has closed, and the flow still holds the song that
        // it revealed.
        Assert.Equal(song, Find<OpenCaseFlow>().CurrentBeatmap);
    }

    [Fact]
    public void Several_profile_icons_gained_together_can_each_be_equipped()
    {
        // Icons the player already has are left out, so equipping one of them later is a visible
        // change.
        var icons = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons
            .Except(Session<UserProfileIcons>().UnlockedProfileIconTemplates).Take(2).ToList();
        Give([.. icons.Select(static icon => new ProfileIconRewardTemplate(Root) { profileIcon = icon })]);
        ShowAtHome();
        foreach (var icon in icons)
        {
            Until(IsOpen<GenericRewardScreen>);
            // The screen's own Equip button is touched at its centre. A button from (100, 40) with
            // a size of (60, 20) would be touched at (130, 50).
            var area = Find<GenericRewardScreen>().Object.GetAllInChildren<UIButton>()
                .First(static button => button.Name == "Equip").Rect.ScreenArea;
            Input.Inject(1, TouchPhase.Began, area.Min + area.Size / 2);
            Frames(2);
            // Putting the finger down must not equip the icon yet; only lifting it does. The
            // frames in between let the game handle each touch phase.
            Assert.NotEqual(icon, Session<ProfileIconsSystem>().CurrentIcon);
            Input.Inject(1, TouchPhase.Ended, area.Min + area.Size / 2);
            Frames(2);
            Assert.Equal(icon, Session<ProfileIconsSystem>().CurrentIcon);
            // Without this wait, the next round would find the old screen still open and tap its
            // button again instead of the one for the second icon.
            Until(() => !IsOpen<GenericRewardScreen>());
        }
        Until(IsHome);
    }

    [Fact]
    public void A_cosmetic_from_an_unknown_box_is_still_shown_with_a_box()
    {
        List<bool> seen = [];
        // The listener has to be in place before home shows anything, or the change to visible
        // would be missed.
        Session<Signal<GachaOpeningSequenceVisualChangedEvent>>().Add(change => seen.Add(change.Visible));
        var transaction = Session<IRewardSystem>().CreateTransaction(RewardSource.ClaimableReward);
        // The step is built by hand, because here its box must be null while it is still a step
        // for a gained cosmetic.
        transaction.AddStep(
            new CosmeticRewardTransactionStep(Root, Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons[^1], box: null), null,
            RewardSource.ClaimableReward);
        transaction.Complete();
        ShowAtHome();
        Until(IsOpen<GenericRewardScreen>);
        // Exactly one change, to visible, has been reported by the time the reward screen opens. A
        // second entry would mean that the box had already been hidden again or shown twice.
        Assert.Equal([true], seen);
    }

    [Fact]
    public void Some_kinds_of_rewards_can_have_a_screen_of_their_own()
    {
        var screens = Config.GameConfig.UIConfig.Screens;
        // One reference to the generic layout serves as the separate screen for icons, currency
        // and songs, so the loop below can check three kinds of reward with the same search.
        screens.AvatarRewardDialog = screens.CurrencyRewardScreen = screens.SongUnlockedDialog =
            new() { id = "screens/rewards/generic_reward_screen" };
        var icon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons
            .Except(Session<UserProfileIcons>().UnlockedProfileIconTemplates).First();
        var song = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First();
        foreach (var reward in (BaseRewardTemplate[])
            [
                new ProfileIconRewardTemplate(Root) { profileIcon = icon },
                new CurrencyRewardTemplate(Root) { Currency = Gems, Amount = 5 },
                new BeatmapRewardTemplate(Root) { Beatmap = song },
            ])
        {
            // The rewards are given one at a time, and each screen has to be gone before the next
            // reward comes. Otherwise a screen left over from the last round could satisfy the
            // wait.
            Give(reward);
            ShowAtHome();
            // Both screens have the same class. FindOwn looks for an instance anywhere on the
            // canvas, whereas the next check makes sure that the shared generic screen stayed
            // closed.
            Until(() => FindOwn() is { State: ScreenState.Active });
            Assert.False(IsOpen<GenericRewardScreen>());
            PressBack();
            Until(() => FindOwn() == null && IsHome());
        }

        GenericRewardScreen? FindOwn() => Session<GameCanvas>().Object.GetInChildren<GenericRewardScreen>();
    }

    [Fact]
    public void The_dialog_about_a_removed_cosmetic_can_show_its_kind_and_its_replacement()
    {
        string[] states = ["emojiRemoved", "trackSkinRemoved", "emojiCosmeticBoxRewardAvailable", "noCosmeticBoxRewardAvailable"];
        // Extends the shipped dialog with a toggle that has one entry for each name in the array.
        // Several entries can be on at once, which the dialog needs for showing the kind and the
        // replacement together.
        var template = Template.Parse("removal", $"""
            <Template id="removal" extends="screens/rewards/removal_dialog"><Set on="." RemovalDialog.state="#Kinds"/>
              <Object name="Kinds">
                <FlowMultiToggle>{string.Concat(states.Select(static name => $"<state name='{name}'/>"))}</FlowMultiToggle>
              </Object>
            </Template>
            """);
        var dialog = Menus<VantorFactory>().InstantiateFromPrefab<RemovalDialog>(template.Original, Session<GameCanvas>().Object)!;
        dialog.Setup(new CosmeticRemovedTransactionStep(Root, 1, CosmeticType.Emoji));
        var toggle = dialog.Object.Find("Kinds")!.Get<FlowMultiToggle>()!;
        // The filter keeps the order of the array, so the list can be compared directly. For an
        // emoji, the first and third names are on, while the track skin entry and the one for no
        // box stay off.
        Assert.Equal(["emojiRemoved", "emojiCosmeticBoxRewardAvailable"], states.Where(name => toggle[name]));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Tutorials_are_blocked_while_a_new_emote_is_shown_unless_it_came_from_a_box(bool isDrawn)
    {
        var game = Config.GameConfig;
        // Chooses a flag that isn't set yet and makes it the one for an active reward dialog. If
        // it is set later, the screen must have done it.
        var flag = game.FtueConfig.trackSkinRewardDialogActiveFlag = game.FtueFlags.First(flag => !IsSet(flag));
        var screen = Menus<VantorFactory>().InstantiateUIScreen<GenericRewardScreen>(Template.Parse("plain", """
            <Template id="plain" extends="screens/dialog">
              <GenericRewardScreen rewardElement="#Reward"/><Use template="screens/rewards/reward" name="Reward"/>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        // The box reward contains the same emote as the reward itself. Passing null instead stands
        // for an emote that came without a box, and only then should the flag be set.
        screen.Setup(new EmojiRewardTemplate(Root) { emoji = game.Emojis[0] }, isDrawn ? new(Root) { emotes = [game.Emojis[0]] } : null);
        screen.Enter();
        Until(() => screen.State == ScreenState.Active);
        Assert.Equal(!isDrawn, IsSet(flag));

        bool IsSet(FtueFlag flag) => Session<UserFtueFlags>().IsFlagSet(flag);
    }

    [Fact]
    public void The_equip_button_equips_a_track_skin_at_once_if_there_is_a_separate_preview_button()
    {
        var skins = Session<UserTrackSkins>();
        // Starting from a locked skin ensures that it isn't the selected one already. It is then
        // unlocked by command, as the player has to own it when the button is tapped.
        var skin = Config.LiveOpsTrackSkinConfig.LiveOpsTrackSkins.First(skin => !skins.IsTrackSkinUnlocked(skin));
        skins.Cmd_AddUnlockedTrackSkin(skin);
        // Connects both buttons, since the presence of the preview button decides what Equip does:
        // it equips directly and closes the screen.
        var screen = Menus<VantorFactory>().InstantiateUIScreen<GenericRewardScreen>(Template.Parse("plain", """
            <Template id="plain" extends="screens/dialog"><GenericRewardScreen equipButton="#Equip" viewSkinButton="#View"/>
              <Use template="controls/icon_button" name="Equip"/><Use template="controls/icon_button" name="View"/>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        screen.Setup(new TrackSkinRewardTemplate(Root) { trackSkin = skin });
        screen.Enter();
        Until(() => screen.State == ScreenState.Active);
        screen.Object.Find("Equip")!.Get<UIButton>()!.OnTapped();
        Until(() => screen.State == ScreenState.Inactive);
        // Track skins are selected per genre. A skin without genre limits is looked up with the
        // default value that FirstOrDefault returns for an empty list.
        Assert.Equal(skin, skins.GetSelectedTrackSkinForGenre(skin.genreLimits.FirstOrDefault()));
    }

    [Fact]
    public void A_double_tap_claims_a_reward_only_once()
    {
        var emoji = Config.GameConfig.Emojis[0];
        // Notes the same removal twice, so there are two equal steps to claim. With a single step,
        // a second claim would go unnoticed.
        for (var i = 0; i < 2; i++) Session<CosmeticRemovalSystem>().Cmd_NoteRemoval("Emoji", CosmeticType.Emoji, emoji.id);
        // ToList keeps both steps at hand. A fresh query for unseen steps would no longer return
        // the one that has been claimed.
        var removed = Session<UserTransactions>().GetUnseenSteps<CosmeticRemovedTransactionStep>().ToList();
        Assert.Equal(2, removed.Count);
        ShowAtHome();
        Until(IsOpen<RemovalDialog>);
        var claim = Find<RemovalDialog>().Object.GetAllInChildren<UIButton>().First(static button => button.Name == "Ok");
        // Two taps fall in the same frame and a third comes two frames later, so both an immediate
        // repetition and a slightly slower one are covered.
        claim.OnTapped();
        claim.OnTapped();
        Frames(2);
        claim.OnTapped();
        Until(IsOpen<GenericRewardScreen>);
        Assert.Single(removed, static step => step.Seen);
    }

    [Fact]
    public void A_new_season_pass_opens_the_season_dialog_after_all_other_rewards_were_shown()
    {
        var icon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons.Except(Session<UserProfileIcons>().UnlockedProfileIconTemplates)
            .First();
        var settings = Session<SeasonSettingsTemplate>();
        var requirement = settings.requirement;
        // Without its requirement, the season can be started for this new player. The setting is
        // put back directly after the command, so that the rewards are shown under the usual
        // rules.
        settings.requirement = null;
        Session<IMorvicClient>().Execute(new Season_UpdateSeason_MorvicAudit(Root));
        settings.requirement = requirement;
        // The pass is given first but has to be shown last, so the result can't simply follow the
        // order in which the rewards were added.
        Give(new SeasonPremiumPassRewardTemplate(Root), SongBox, new ProfileIconRewardTemplate(Root) { profileIcon = icon });
        ShowAtHome();
        List<Type> shown = [];
        Until(() =>
        {
            // Dialogs that are entering or leaving count as open too. More than one at a time
            // would mean that a reward began before the previous one had ended.
            var open = Session<GameCanvas>().DialogLayer.Object.GetAllInChildren<UIDialog>()
                .Where(static dialog => dialog.State != ScreenState.Inactive).ToList();
            Assert.True(open.Count < 2, string.Join(' ', open));
            // A dialog stays open over many checks, so its type is noted only when it differs from
            // the last one noted.
            if (open is [var dialog] && shown.LastOrDefault() != dialog.GetType()) shown.Add(dialog.GetType());
            // Goes back only from a dialog that has fully opened and leaves those in transition
            // alone.
            if (open is [{ State: ScreenState.Active }]) PressBack();
            return IsHome();
        });
        Assert.Equal([typeof(OpenCaseFlow), typeof(GenericRewardScreen), typeof(SeasonDialog)], shown);
    }

    /// <summary>
    /// Songs are played from home, so home opens. It also shows unseen rewards, but must not repeat the box's other reward.
    /// </summary>
    [Fact]
    public void A_song_chosen_from_a_box_in_the_shop_is_selected_at_home()
    {
        var icon = Config.LiveOpsProfileIconConfig.LiveOpsProfileIcons.Except(Session<UserProfileIcons>().UnlockedProfileIconTemplates)
            .First();
        Give(SongBox, new ProfileIconRewardTemplate(Root) { profileIcon = icon });
        var box = Session<UserTransactions>().GetUnseenSteps<GachaBoxTransactionStep>().Single();
        var song = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().First();
        (box.GachaBox!.beatmapSelection!.beatmapsAreOptions, box.GachaBox.beatmapSelection.beatmaps) = (true, [song]);
        Routine.Start(Menus<MainMenuController>().StartFlow(MainMenuModel.Tab.Shop));
        Until(IsOpen<Shop.ShopScreen>);
        List<UIDialog> shown = [];
        // Listens from here until home is back, so a reward that home repeated would appear as an
        // additional entry in the list.
        Session<EventBus>().AddListener<UIDialogEnterEvent>(entered => shown.Add(entered.Dialog), Find<PlaySongScreen>().Object);
        // Shows the transaction directly, as the shop does not go through home's own search for
        // unseen rewards.
        Routine.Start(Menus<GenericRewardProcess>().ShowRewardsProcess(new() { Transaction = box.ParentTransaction }));
        Until(() =>
        {
            // Tapping each button in the box both picks the song and moves on. The list is copied
            // first, because a tap may add or remove buttons. Other dialogs are closed with the
            // back button.
            if (IsOpen<OpenCaseFlow>())
                foreach (var button in Find<OpenCaseFlow>().Object.GetAllInChildren<UIButton>().ToList()) button.OnTapped();
            else if (Session<GameCanvas>().ShowingDialogs) PressBack();
            return IsHome();
        });
        Assert.Equal([typeof(OpenCaseFlow), typeof(GenericRewardScreen)], shown.Select(static dialog => dialog.GetType()));
        Assert.Equal(song, Menus<PlaySongScreenModel>().CurrentBeatmapTemplate);
    }

    [Fact]
    public void Home_reopens_after_the_last_box()
    {
        var flags = Config.GameConfig.Config;
        var before = flags.HidePlaySongScreenOnStarRoad;
        // One entry switches on the hiding of home behind the boxes. The configuration is static,
        // so the old value is put back in the finally block even if a check fails.
        flags.HidePlaySongScreenOnStarRoad = [new()];
        List<bool> home = [];
        Session<EventBus>().AddListener<SetMainMenuVisibilityEvent>(request => home.Add(request.Visible), Find<PlaySongScreen>().Object);
        try
        {
            Give(SongBox, SongBox, SongBox);
            ShowAtHome();
            Until(() =>
            {
                // As long as a box is open, nobody may have asked for home to return, not even
                // between the first and the second box.
                if (IsOpen<OpenCaseFlow>()) Assert.DoesNotContain(true, home);
                AcceptFromBox();
                return IsHome();
            });
        }
        finally { flags.HidePlaySongScreenOnStarRoad = before; }
        // Three boxes cause one hiding and one showing. If home came back after each box, the list
        // would hold three such pairs.
        Assert.Equal([false, true], home);
    }
}
