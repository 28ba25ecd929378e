/*
 * Tests popups, warnings, toasts, text fields and key navigation on a small stage instead of the
 * full menus. Popups are requested by dispatching a ShowPopupWithButtonsEvent or by calling the
 * listener, and Shown finds the result once it is active. Keys go through Strike, which runs
 * frames after both press and release. xUnit creates the class anew for each test, so the stage
 * with its container, canvas and input lock is not shared between tests, and Dispose ends it.
 */
using Kestrine.Screens.Popups;
using Vantor.Platforms;

namespace Kestrine.Screens.Tests;

public sealed class PopupTests : IDisposable
{
    /// <summary>
    /// Binds what the tests need beyond the stage's own services. Links stands in for the handler
    /// of opened addresses, so that a test can read what was requested.
    /// </summary>
    readonly Stage stage = new(container =>
    {
        container.Bind<AppStateMonitor>();
        container.Bind<Signal<ShowPopupWithButtonsEvent>>();
        container.Bind<PopupListenerAppContext>();
        container.Bind<DiVantorBehaviour>().And<IDiUpdater>();
        container.Bind<AndroidBackButton>().And<IBackButton>();
        container.Bind<ToasterManager>();
        container.Bind<KeyNavigation>();
        container.Bind<Links>().And<ITamberURLHandler>();
    });

    static readonly VantorAsset popupAsset = new() { id = "screens/popups/popup_screen", name = "popup" };

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// Returns the last active screen of the type, or null while it is still opening or already
    /// closing. The check of the screen itself skips destroyed ones, whose state must not be read.
    /// </summary>
    T? Shown<T>() where T : UIScreen =>
        stage.Canvas.Screens.OfType<T>().LastOrDefault(static screen => screen && screen.State == ScreenState.Active);

    void PressBack() => Strike(Key.Escape);

    /// <summary>
    /// Runs frames while the key is down and again after its release, so that two strikes of the
    /// same key count as two presses.
    /// </summary>
    void Strike(Key key)
    {
        Input.Inject(key, true);
        stage.Frames();
        Input.Inject(key, false);
        stage.Frames();
    }

    [Fact]
    public void Keys_reach_every_button_unless_a_song_is_played()
    {
        var chosen = "";
        stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(new()
        {
            PrefabAsset = popupAsset, Title = "Sure?", ButtonA = "Yes", ActionA = () =>
                chosen += "yes", ButtonB = "No", ActionB = () => chosen += "no",
        });
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        stage.Frames(3);
        // The popup is already open when the state changes, so this shows that the state is looked
        // at on every key press and not just when the popup opens.
        stage.Get<AppStateMonitor>().appState = AppStateType.RhythmGame;
        foreach (var key in new[] { Key.Down, Key.Enter, Key.Enter }) Strike(key);
        Assert.Equal("", chosen);

        // The first key press only shows the focus.
        stage.Get<AppStateMonitor>().appState = AppStateType.Frontend;
        // Starting at "Yes", the focus appears, moves to "No", stays there at the end of the row,
        // goes up to "Yes" and down to "No". If it wrapped around, Enter would choose "yes".
        foreach (var key in new[] { Key.Down, Key.Down, Key.Down, Key.Up, Key.Down, Key.Enter }) Strike(key);
        Assert.Equal("no", chosen);
    }

    /// <summary>The dialog is closed by the back key or a button, or replaced by another dialog.</summary>
    [Theory]
    [InlineData(Key.Tab, Key.Escape)]
    [InlineData(Key.Tab, Key.Enter)]
    [InlineData(Key.Tab, Key.Down, Key.Enter, Key.Tab, Key.Escape)]
    public void The_next_key_press_after_a_dialog_focuses_the_button_that_opened_it(params Key[] keys)
    {
        UIButton[] buttons = [.. new[] { 300, 0, -300 }.Select(y => AddButton(y))];
        // The first question has a "Why?" button that opens a second one without it. The longest
        // key list takes this way: Down and Enter replace the dialog, then Tab and Escape close
        // the new one.
        buttons[2].AddListener(() => Ask(() => Ask(null)));
        // Tab shows the focus on the top button, two Downs bring it to the third, and Enter opens
        // the dialog from there.
        foreach (var key in new[] { Key.Tab, Key.Down, Key.Down, Key.Enter }) Strike(key);
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        foreach (var key in keys)
        {
            Strike(key);
            // A key may open or close a dialog, which locks input for a while. The next key would
            // be lost if it came before the lock ends.
            Assert.True(stage.Until(() => !stage.Locker.Locked));
        }
        Assert.Empty(stage.Canvas.Screens);
        // This press shows the focus where it was before the dialog, without moving it.
        Strike(Key.Tab);
        Assert.Equal([false, false, true], buttons.Select(IsLit));
        // The next key moves the focus on from this button.
        Strike(Key.Up);
        Assert.Equal([false, true, false], buttons.Select(IsLit));
    }

    /// <summary>
    /// On a screen that has just opened, Enter would press the only button with a text. After a dialog, it only sets the focus.
    /// </summary>
    [Fact]
    public void Pressing_Enter_after_a_dialog_only_focuses_the_button_that_opened_the_dialog()
    {
        var calls = 0;
        // This is the button with a text that Enter must not press. The opener below has just an
        // icon, so it isn't a candidate for that shortcut.
        AddButton(300).AddListener(() => calls++);
        var opener = AddButton(0, "controls/icon_button");
        opener.AddListener(() => Ask(null));
        foreach (var key in new[] { Key.Tab, Key.Down, Key.Enter }) Strike(key);
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        foreach (var key in new[] { Key.Tab, Key.Escape }) Strike(key);
        Assert.True(stage.Until(() => !stage.Locker.Locked && stage.Canvas.Screens.Count == 0));
        Strike(Key.Enter);
        // Zero calls show that the text button was not pressed, and the lit opener shows where
        // Enter went instead.
        Assert.Equal((0, true), (calls, IsLit(opener)));
    }

    /// <summary>
    /// Without a further action the text of the second button is null, which leaves the button out
    /// of the popup.
    /// </summary>
    void Ask(Action? more) => stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(new()
    {
        PrefabAsset = popupAsset, Title = "Sure?", ButtonA = "Yes", ButtonB = more == null ? null : "Why?", ActionB = more,
    });

    /// <summary>
    /// Creates the button from its real template and places it y units from its anchor. Buttons 300
    /// apart and 150 high don't overlap, so Up and Down have a clear neighbour.
    /// </summary>
    UIButton AddButton(int y, string template = "controls/text_button")
    {
        var button = stage.Factory.InstantiateFromPrefab<UIButton>(
            Assets.Load<Template>(template)!.Original, stage.Canvas.TopLayer.Object)!;
        (button.Rect.SizeDelta, button.Rect.AnchoredPosition) = (new(400, 150), new(0, y));
        return button;
    }

    /// <summary>
    /// A button is lit while it has a child named "Focus". The conversion to bool gives false when
    /// Find returns nothing.
    /// </summary>
    static bool IsLit(UIButton button) => button.Object.Find("Focus");

    [Fact]
    public void A_popup_that_has_its_own_close_button_shows_no_OK_button()
    {
        // Registers the template under the id that the popup's asset names below, so that the
        // listener can load it like a built-in one.
        Assets.Provide("test/notice", Vantor.Templates.Template.Parse("test/notice", """
            <Template id="test/notice" extends="screens/popups/popup_screen">
              <Set on="." PopupScreen.closeButton="#Away"/>
              <Use template="controls/icon_button" name="Away" at="top-right"/>
            </Template>
            """));
        var acknowledged = 0;
        stage.Get<PopupListenerAppContext>().OnShowPopup(
            new() { PrefabAsset = new() { id = "test/notice" }, OnAcknowledged = () => acknowledged++ });
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        var popup = Shown<PopupScreen>()!;
        // The close button is an icon button and therefore not in this list, so an empty list
        // means that no button with a text was added.
        Assert.Empty(popup.GetAllInChildren<UIButtonText>());
        stage.Frames(3);
        stage.Tap(popup.Object.Find("Away")!.Get<UIButton>()!);
        Assert.True(stage.Until(() => popup.IsDestroyed));
        // Closing with the popup's own button counts as acknowledging, and must do so exactly
        // once.
        Assert.Equal(1, acknowledged);
    }

    sealed class Links : ITamberURLHandler
    {
        public readonly List<string> Opened = [];
        public void HandleURL(string url) => Opened.Add(url);
    }

    [Fact]
    public void Each_link_in_a_text_can_be_opened_with_keys()
    {
        var text = new SceneObject("Text", stage.Canvas.Object).Add<TamberText>();
        text.Rect.SizeDelta = new(800, 100);
        text.Text = "See <link=here>this</link> and <link=there>that</link>";
        text.Object.Add<TamberTextURLHandler>();
        // The components were added by hand and not by the factory, so their dependencies have to
        // be injected before the first frames run.
        stage.Container.InjectSceneObject(text.Object);
        stage.Frames(2);
        foreach (var key in new[] { Key.Tab, Key.Enter, Key.Tab, Key.Enter }) Strike(key);
        // The opened links are sorted before comparing, so the test requires that both are reached
        // but not in which order.
        Assert.Equal(["here", "there"], stage.Get<Links>().Opened.Order());
    }

    [Fact]
    public void Typing_a_letter_starts_writing_in_the_text_field_that_has_the_focus()
    {
        var field = new SceneObject("Name", stage.Canvas.Object).Add<InputField>();
        field.Object.Add<Image>();
        stage.Frames(2);
        Strike(Key.Tab);
        // The field has the key focus but isn't being edited yet. The platform's text input is on
        // all the same, since otherwise the first letter would not arrive as text.
        Assert.False(field.IsFocused || Input.TextInputActive);
        Assert.True(((HeadlessPlatform)Engine.Platform).IsTextInputOn);
        stage.Type("M");
        stage.Frames();
        stage.Type("o");
        stage.Frames();
        // The "M" both starts the editing and is kept as the first letter.
        Assert.Equal("Mo", field.Text);

        // Escape leaves the field: the focus frame is around it again, and the keys no longer type.
        Strike(Key.Escape);
        stage.Frames();
        Assert.False(Input.TextInputActive);
        Strike(Key.Backspace);
        // With the focus frame around the field, one Backspace empties the whole text. While
        // editing it would have left "M".
        Assert.Equal("", field.Text);
        field.Object.Destroy();
        stage.Frames(2);
        // Destroying the focused field must switch the platform's text input off again.
        Assert.False(((HeadlessPlatform)Engine.Platform).IsTextInputOn);
    }

    [Theory]
    [InlineData(GameControllerState.Initialising)]
    [InlineData(GameControllerState.SongIntro)]
    public void Enter_presses_the_only_button_at_once(GameControllerState play)
    {
        // In the second case the app is in a play, but the controller has reported the song's
        // intro. Enter must work there too, although the app state alone blocks the keys in the
        // test above.
        if (play != GameControllerState.Initialising) stage.Get<AppStateMonitor>().appState = AppStateType.RhythmGame;
        stage.Get<EventBus>().Fire(new GameControllerStateChangedEvent(play, GameControllerState.Initialising));
        var isChosen = false;
        stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(
            new() { PrefabAsset = popupAsset, Title = "So it is", ButtonA = "OK", ActionA = () => isChosen = true });
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        stage.Frames(3);
        // A single strike is enough here: with one button, no earlier key is needed to show the
        // focus.
        Strike(Key.Enter);
        Assert.True(isChosen);
    }

    [Fact]
    public void A_popup_runs_the_action_of_its_button_and_is_removed()
    {
        var chosen = new List<string>();
        stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(new()
        {
            PrefabAsset = popupAsset, Title = "Sure?", ButtonB = "Yes", ActionB = () =>
                chosen.Add("yes"), ButtonC = "No", ActionC = () => chosen.Add("no"), ActionCAfterClose = true,
        });
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        var popup = Shown<PopupScreen>()!;
        var buttons = popup.GetAllInChildren<UIButtonText>();
        // The empty text is the popup's unset message. Button A has no text and is missing, so the
        // list of buttons starts with "Yes".
        Assert.Equal(["Sure?", "", "Yes", "No"], popup.GetAllInChildren<TamberText>().Select(text => text.Text));
        stage.Frames(3);
        stage.Tap(buttons[1]);
        // The popup is already closing after the tap on "No", so this second tap must have no
        // effect. The action of "No" itself waits for the close because of ActionCAfterClose.
        stage.Tap(buttons[0]);
        Assert.True(stage.Until(() => popup.IsDestroyed));
        Assert.Equal(["no"], chosen);
    }

    [Fact]
    public void The_back_key_closes_the_topmost_screen()
    {
        // The popup that refuses the back key is opened first and lies below the ordinary one. The
        // first press therefore closes the upper popup, and the second must leave the lower one
        // open.
        foreach (var isStubborn in (bool[])[true, false])
        {
            var before = stage.Canvas.Screens.Count;
            stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(
                new() { PrefabAsset = popupAsset, Title = "A", ButtonA = "A", DisableBackButton = isStubborn });
            Assert.True(stage.Until(() => stage.Canvas.Screens.Count(screen => screen.State == ScreenState.Active) == before + 1));
        }
        PressBack();
        Assert.True(stage.Until(() => stage.Canvas.Screens.Count == 1));
        PressBack();
        // Nothing is expected to happen, so the test allows a fixed time in which a wrongly closed
        // popup would disappear.
        stage.Frames(60);
        Assert.NotNull(Shown<PopupScreen>());
    }

    /// <summary>A screen on which the back key only opens a question.</summary>
    sealed class Root : Component, IBackButtonHandler
    {
        public Action Ask = static () => { };
        public bool OnBackButton()
        {
            Ask();
            return true;
        }
    }

    /// <summary>
    /// Needs no members of its own. It gives the template below a screen type to name.
    /// </summary>
    sealed class WithCanvas : UIScreen;

    [Fact]
    public void The_back_key_ignores_a_closed_screen_that_has_its_own_canvas()
    {
        var asked = 0;
        var root = new SceneObject("Root").Add<Root>();
        root.Ask = () => asked++;
        stage.Get<IBackButton>().AddScreen(root);
        // The template refers to WithCanvas by name, so the types of this assembly must be
        // registered before the template is used.
        TemplateValues.RegisterAssembly(typeof(WithCanvas).Assembly);
        var screen = stage.Factory.InstantiateUITopScreen<WithCanvas>(Template.Parse(
            "test/screen", """<Template id="test/screen" at="fill"><Canvas/><WithCanvas displayCanvas="#."/></Template>""").Original)!;
        screen.Enter();
        Assert.True(stage.Until(screen.CanClose));
        screen.Close();
        // The closed screen still exists, so the back key has to pass over it to reach the root.
        Assert.True(stage.Until(screen.CanEnter));
        PressBack();
        Assert.Equal(1, asked);
    }

    [Fact]
    public void The_question_whether_to_leave_the_game_is_never_open_twice()
    {
        var root = new SceneObject("Root").Add<Root>();
        root.Ask = () =>
            stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(new() { PrefabAsset = popupAsset, Title = "Leaving?", ButtonA = "No" });
        stage.Get<IBackButton>().AddScreen(root);
        // From the second time on, the popup's template is already loaded.
        for (var i = 0; i < 3; i++)
        {
            PressBack();
            Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
            // The question is open now, so this press must close it and not reach the root again.
            // A second question would keep the number of screens above 0.
            PressBack();
            Assert.True(stage.Until(() => stage.Canvas.Screens.Count == 0));
        }
    }

    [Fact]
    public void A_text_field_receives_typed_text_until_Escape_is_pressed_or_a_dialog_opens()
    {
        var asked = 0;
        var root = new SceneObject("Root").Add<Root>();
        root.Ask = () => asked++;
        stage.Get<IBackButton>().AddScreen(root);
        var field = new SceneObject("Field", stage.Canvas.TopLayer.Object).Add<InputField>();
        field.Focus();
        PressBack();
        // The first Escape is used up by the field, so the root isn't asked until the next one.
        Assert.Equal((false, 0), (field.IsFocused, asked));
        PressBack();
        Assert.Equal(1, asked);

        field.Focus();
        stage.Get<Signal<ShowPopupWithButtonsEvent>>().Dispatch(new() { PrefabAsset = popupAsset, Title = "A", ButtonA = "A" });
        Assert.True(stage.Until(() => Shown<PopupScreen>() != null));
        // The popup has taken the focus from the field, so this text must not end up in the field
        // behind it.
        stage.Type("behind");
        stage.Frames(2);
        Assert.Equal((false, ""), (field.IsFocused, field.Text));
    }

    [Fact]
    public void A_second_warning_replaces_the_first_and_stays_for_its_full_time()
    {
        // Registers the popup's type with its template, so that ShowWarning can create it on
        // demand.
        stage.Screens.AddScreen(
            new(stage.Factory, typeof(WarningPopup), new VantorAsset { id = "screens/popups/warning_popup" }, ScreenLayer.Dialog, 0,
            ScreenCreationType.CreateOnDemand, ScreenPersistenceType.DestroyWhenContextDestroyed));
        stage.Screens.ShowWarning(TamberLang.GetTranslator("ok"));
        Assert.True(stage.Until(() => Shown<WarningPopup>() != null));
        stage.Frames(60);
        stage.Screens.ShowWarning(TamberLang.GetTranslator("hello"));
        stage.Frames(60);
        // By now 120 frames have passed since the first warning but 60 since the second. The popup
        // has to be open with the new text, and closes by itself afterwards.
        Assert.Equal("Hello", Shown<WarningPopup>()!.GetInChildren<TamberText>()!.Text);
        Assert.True(stage.Until(() => Shown<WarningPopup>() == null));
    }

    [Fact]
    public void Toasts_are_shown_one_after_another_and_not_during_a_play()
    {
        stage.Screens.AddScreen(new(stage.Factory, typeof(ToasterScreen), new VantorAsset { id = "screens/popups/generic_toaster_screen" },
            ScreenLayer.Dialog, 1000, ScreenCreationType.CreateOnDemand, ScreenPersistenceType.DestroyWhenContextDestroyed));
        var toasts = stage.Get<ToasterManager>();
        // Reads the first text of the active toast, or gives null if there is none.
        string? Title() => Shown<ToasterScreen>() is { } toast ? toast.GetInChildren<TamberText>()!.Text : null;

        stage.Get<AppStateMonitor>().appState = AppStateType.RhythmGame;
        toasts.AddToQueue("one", "1");
        stage.Frames(60);
        Assert.Null(Title());
        stage.Get<AppStateMonitor>().appState = AppStateType.Frontend;
        // Adding "two" after the play also gets the waiting "one" going, which comes first because
        // it was queued first.
        toasts.AddToQueue("two", "2");
        Assert.True(stage.Until(() => Title() == "one"));
        Assert.False(stage.Locker.Locked);
        // Asking for the next toast while one is visible must not cut it short. "two" follows by
        // itself when "one" has ended.
        toasts.ShowNextQueuedIfAvailable();
        Assert.Equal("one", Title());
        Assert.True(stage.Until(() => Title() == "two"));
        Assert.True(stage.Until(() => Title() == null));
    }
}
