/*
 * Drives a player's name change through the running menus: the name screen, its popups, the
 * profile, the shop's offer and the gift dialog. Screens open and close over several frames, so a
 * test starts an action, waits with Until for the state it expects, and then asserts. Take builds
 * on Open and returns right after the press, so its caller waits for the success screen or answers
 * the popup with Confirm. Name, currency and play counts belong to the session, so the steps of a
 * test depend on their order.
 */
using Kestrine.Game.Commands;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using Kestrine.Rules.Player;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Home;
using Kestrine.Screens.Journey;
using Kestrine.Screens.Menu;
using Kestrine.Screens.PlayerName;
using Kestrine.Screens.Popups;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Tutorials;
using Kestrine.Tests;

namespace Kestrine.Screens.Tests;

/// <summary>The player's name, and how it can be changed.</summary>
public sealed class PlayerNameTests : MenusTest
{
    PlayerNameChangeScreen Open()
    {
        Menus<ICoroutineRunner>().StartCoroutine(Menus<PlayerNameChangeScreenController>().ShowCoroutine());
        Until(IsOpen<PlayerNameChangeScreen>);
        return Find<PlayerNameChangeScreen>();
    }

    void Take(string name)
    {
        var screen = Open();
        screen.SetName(name);
        Press(screen.Object, "Continue");
    }

    /// <summary>
    /// Accepts the open popup by tapping its first button, and returns when the popup is gone.
    /// </summary>
    void Confirm()
    {
        PopupScreen? popup = null;
        // The assignment comes last in the condition, so a popup is remembered once it is active
        // and input is no longer locked. Tapping earlier could hit a popup that is still opening.
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active } open, ..] && !Session<InteractionLocker>().Locked
            && (popup = open));
        popup!.GetAllInChildren<UIButton>()[0].OnTapped();
        // The popup may be destroyed or merely become inactive, and either ends the wait.
        Until(() => !popup || popup.State == ScreenState.Inactive);
    }

    [Fact]
    public void The_first_name_is_free_and_the_next_one_uses_up_a_name_change()
    {
        var (info, controller) = (Session<UserBasicInfo>(), Menus<PlayerNameChangeScreenController>());
        Reports reports = new(Session<DiContainer>());
        Assert.False(CountsChanges());
        Take("Ada 1");
        Until(IsOpen<PlayerNameChangeSuccessScreen>);
        Assert.Equal("Ada 1", info.Name);
        Press(Find<PlayerNameChangeSuccessScreen>().Object, "Done");
        Until(IsHome);
        // A new player owns one name change, and isn't asked for confirmation before the first name.
        var change = Config.GameConfig.ShopSettings.PlayerNameChangeSettings!.currency;
        // The balance is still 1 after "Ada 1", which shows that the first name cost nothing.
        // After "Bob" it is 0.
        Assert.Equal((true, 1), (controller.CanTakeNameNow, Session<UserCurrencies>().GetActualValue(change)));
        Assert.True(CountsChanges());
        Take("Bob");
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..]);
        // The popup says when the next change will be possible.
        Assert.Contains(
            SceneObject.FindAll<PopupScreen>()[0].GetAllInChildren<TamberText>(), static text => text.Text.Contains("in 1 week."));
        Confirm();
        Until(IsOpen<PlayerNameChangeSuccessScreen>);
        Press(Find<PlayerNameChangeSuccessScreen>().Object, "Done");
        Until(IsHome);
        Assert.Equal(("Bob", 0), (info.Name, Session<UserCurrencies>().GetActualValue(change)));
        // Two names have been accepted by now, yet the report for this phase must exist exactly
        // once.
        Assert.Single(reports.Of("tutorial.progress"), static report => Equals(report.Get("tutorial_phase_id"), 45));
        // Until the next change is possible, the shop's offer only says how long the player has to wait.
        Menus<ShopItemDialogs>().Open(Menus<PlayerNameChangeShopSystem>().GetActiveShopItem()!);
        Until(() => SceneObject.FindAll<PopupScreen>() is [{ State: ScreenState.Active }, ..]);
        Assert.Contains(SceneObject.FindAll<PopupScreen>()[0].GetAllInChildren<TamberText>(),
            static text => text.Text.StartsWith("You can change your name again in ", StringComparison.Ordinal));
        Confirm();

        // Opens the name screen just to see whether its "Note" text is visible, then returns home,
        // so it can be called between other steps without changing the name.
        bool CountsChanges()
        {
            var counts = Open().Object.GetAllInChildren<TamberText>()
                .Any(static text => text.Object.Name == "Note" && text.Object.ActiveInHierarchy);
            // The first press leaves the focused text field, and the second closes the screen.
            PressBack();
            PressBack();
            Until(() => !IsOpen<PlayerNameChangeScreen>());
            Until(IsHome);
            return counts;
        }
    }

    [Fact]
    public void A_new_player_can_correct_their_first_name_at_once()
    {
        // Sends the request directly instead of using the screen, so there is no success screen to
        // dismiss before the profile is opened.
        Session<IMorvicClient>().Request(new RenamePlayerName_MorvicRpcReq(Config.GameConfig.Root) { name = "Ada" }, null);
        Assert.True(Menus<PlayerNameChangeScreenController>().CanTakeNameNow && CanRename());
        // Creates the shop's offer of a name change. It stays active even if name changes are switched off later.
        Assert.NotNull(Session<PlayerNameChangeShopSystem>().GetActiveShopItem());
        Config.GameConfig.FeatureFlags.PlayerNameChangesAllowed = null;
        Assert.False(CanRename());

        // Judges by whether the profile has a button named "Rename". It waits until the profile is
        // inactive again, so that the next call opens it anew.
        bool CanRename()
        {
            Session<ScreenManager>().RequestDialog<ProfileScreen>();
            Until(IsOpen<ProfileScreen>);
            var isShown = Find<ProfileScreen>().GetAllInChildren<UIButton>().Any(static button => button.Name == "Rename");
            PressBack();
            Until(() => Find<ProfileScreen>().State == ScreenState.Inactive);
            return isShown;
        }
    }

    [Fact]
    public void A_player_without_a_name_is_asked_for_it_only_once_and_after_all_due_lessons()
    {
        bool IsAsked() => SceneObject.FindAll<PlayerNameChangeScreen>() is [{ State: ScreenState.Active }, ..];
        // Sends the trigger for an active main menu and looks at the result after a fixed 60
        // frames. Until can't be used here, because most calls expect that nothing appears.
        bool IsAskedWhenHome()
        {
            Session<Signal<FtueTriggerEvent>>().Dispatch(new(FtueTriggerEventType.OnMainMenuActive));
            Frames(60);
            return IsAsked();
        }
        void FinishSong() => Session<Signal<FtueTriggerEvent>>().Dispatch(new(FtueTriggerEventType.OnRhythmGameResultFinished));

        Assert.False(IsAskedWhenHome());
        Session<UserBeatmaps>().Songs[0].PlayedCount = 2;
        // Two lessons are due first. One of them only appears after a play.
        Assert.False(IsAskedWhenHome());
        PressBack();
        Frames(30);
        // A player who returns from another tab isn't asked, since they came to do something at home.
        FinishSong();
        // Waiting until the home screen is inactive makes the later switch a real return from
        // another tab. Without the wait, home might not have been left at all.
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Leaderboard);
        Until(() => Find<PlaySongScreen>().State == ScreenState.Inactive);
        Menus<MainMenuController>().Open(MainMenuModel.Tab.Main);
        Until(IsHome);
        Assert.False(Session<FtueTriggersSystem>().HasAnyPopupsOrDialogEvents(FtueTriggerEventType.OnMainMenuActive));
        Menus<PlaySongScreenController>().TryPlaySong();
        // A play runs in its own scene context, so the song has started when the current context
        // differs from the menus' one and input is unlocked.
        Until(() => DiSceneContext.Current is { } play && play && play != Session<ContextHolder>().FrontendContext
            && !Session<InteractionLocker>().Locked);
        FinishSong();
        DiSceneContext.Current!.Container.Resolve<Func<IRhythmGameFlowListener>>()!().QuitGameImmediately();
        // Back at home the lesson's bubble comes first. The name screen must still be absent 60
        // frames later, and appears on a trigger after the bubble has been dismissed.
        Until(() => SceneObject.FindAll<TutorialPopupBubbleUi>().Any());
        Frames(60);
        Assert.False(IsAsked());
        PressBack();
        Frames(30);
        Assert.True(IsAskedWhenHome());
        // The first press leaves the text field.
        PressBack();
        PressBack();
        Until(() => !IsAsked() && !Session<InteractionLocker>().Locked);
        // The player has left the screen without giving a name, and a further trigger must not
        // bring it back.
        Assert.False(IsAskedWhenHome());
    }

    [Fact]
    public void Enter_accepts_the_typed_name_and_removes_a_blank_at_its_end()
    {
        var field = Open().GetInChildren<InputField>()!;
        Until(() => field.IsFocused && !Session<InteractionLocker>().Locked);
        Frames(2);
        field.Text = "Ada ";
        // The field itself keeps the blank. It is missing from the stored name below, so it is
        // removed when the name is accepted and not while typing.
        Assert.Equal("Ada ", field.Text);
        // The key has to stay down for one frame, since pressing and releasing it between two
        // frames could go unnoticed.
        Input.Inject(Key.Enter, true);
        Engine.Frame();
        Input.Inject(Key.Enter, false);
        Until(IsOpen<PlayerNameChangeSuccessScreen>);
        Assert.Equal("Ada", Session<UserBasicInfo>().Name);
    }

    [Fact]
    public void Enter_after_too_few_letters_keeps_the_text_field_focused()
    {
        var field = Open().GetInChildren<InputField>()!;
        Until(() => field.IsFocused && !Session<InteractionLocker>().Locked);
        Frames(2);
        field.Text = "A";
        Input.Inject(Key.Enter, true);
        Engine.Frame();
        Input.Inject(Key.Enter, false);
        Frames(2);
        Assert.True(field.IsFocused);
        // Caret index 1 is the place after the "A", so the refused Enter has neither changed the
        // text nor moved the caret.
        Assert.Equal((1, "A"), (field.CaretIndex, field.Text));
    }

    [Fact]
    public void Claiming_a_gifted_name_change_opens_the_name_screen()
    {
        Menus<ScreenManager>().RequestDialog<PlayerNameChange_GiftDialog>();
        Until(IsOpen<PlayerNameChange_GiftDialog>);
        Press(Find<PlayerNameChange_GiftDialog>().Object, "Claim");
        Until(IsOpen<PlayerNameChangeScreen>);
        Assert.False(IsOpen<PlayerNameChange_GiftDialog>());
    }

    [Fact]
    public void A_declined_gift_of_a_name_change_does_not_affect_the_next_gift()
    {
        Menus<ScreenManager>().RequestDialog<PlayerNameChange_GiftDialog>(static dialog => dialog.Setup(static () => { }));
        Until(IsOpen<PlayerNameChange_GiftDialog>);
        var gift = Find<PlayerNameChange_GiftDialog>();
        Press(gift.Object, "Cross");
        // CanEnter turns true when the dialog has finished closing and can be opened again.
        Until(gift.CanEnter);
        // The other test serves as the second gift. It requests the dialog without Setup, so a
        // callback left over from the declined gift would show up here.
        Claiming_a_gifted_name_change_opens_the_name_screen();
    }

    [Fact]
    public void Characters_not_allowed_in_names_cannot_be_typed_or_pasted()
    {
        var validator = Open().GetInChildren<PlayerNameInputValidator>()!;
        // Names lose leading blanks, shorten a run of blanks and tabs to one blank, and end after
        // 14 characters: 17 digits become "12345678901234". The note symbol consists of two UTF-16
        // characters, and both are refused. A search may also hold one "#" followed by up to six
        // digits, so "Bob#12a3#4567" loses the "a", the second "#" and the "7". In "B#ob" the "#"
        // comes too early and is dropped.
        foreach (var (isSearch, typed, expected) in new[]
        {
            (false, "Ada Lovelaceツ", "Ada Lovelaceツ"), (false, "さくら ミュー", "さくら ミュー"), (false, "عمر الخيام", "عمر الخيام"),
            (false, "  Ada \t  L#1!", "Ada L1"), (false, "12345678901234567", "12345678901234"), (false, "Ada🎵", "Ada"),
            (true, "Bob#12a3#4567", "Bob#123456"), (true, "B#ob", "Bob"),
        })
        {
            validator.IsSearchBox = isSearch;
            var text = "";
            foreach (var character in typed)
                if (validator.OnValidateInput(text, text.Length, character) is not '\0' and var kept) text += kept;
            Assert.Equal(expected, text);
        }
    }

    [Fact]
    public void A_button_can_cover_the_name_screen_until_the_text_field_appears()
    {
        // Extends the real screen with an object that fills it, and assigns that object as the
        // screen's inputButtonTouchable.
        var template = Template.Parse("late", """
            <Template id="late" extends="screens/player_name/player_name_change_screen">
              <Set on="." PlayerNameChangeScreen.visuals="#Message" PlayerNameChangeScreen.inputButtonTouchable="#Over"/>
              <Object name="Over" at="fill"><Touchable/></Object>
            </Template>
            """);
        var screen = Menus<VantorFactory>().InstantiateFromPrefab<PlayerNameChangeScreen>(
            template.Original, Session<GameCanvas>().BottomLayer.Object)!;
        // The field is still inactive at this point, so a search limited to active objects would
        // miss it.
        var field = screen.Object.GetInChildren<InputField>(includeInactive: true)!;
        var over = screen.Object.Find("Over")!.Get<Graphic>()!;
        screen.Enter();
        Until(() => screen.State == ScreenState.TransitioningIn);
        Engine.Frame();
        // During the transition the field is hidden and the cover takes the touches. The wait
        // below ends when the two have swapped roles.
        Assert.Equal((false, true), (field.Object.ActiveInHierarchy, over.Touchable));
        Until(() => field.IsFocused && !over.Touchable);
        screen.Close();
        Until(() => screen.State == ScreenState.Inactive);
    }
}
