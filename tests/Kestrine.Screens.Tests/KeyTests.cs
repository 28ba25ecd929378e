using Gallery.Play;
using Kestrine.Rules.LiveOps;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Seasons;
using Kestrine.Rules.Shop;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.Continue;
using Kestrine.Screens.HardGates;
using Kestrine.Screens.Home;
using Kestrine.Screens.Payments;
using Kestrine.Screens.PrizeWheel;
using Kestrine.Screens.Results;
using Kestrine.Screens.Season;
using Kestrine.Screens.Settings;
using Kestrine.Screens.Shop;
using Kestrine.Screens.Shuffle;
using Kestrine.Screens.Totaliser;
using Kestrine.Screens.Tutorials;
using Quillon.UI.Lists;

namespace Kestrine.Screens.Tests;

/// <summary>On a desktop, keys and the mouse can do everything that fingers do on a phone.</summary>
public sealed class KeyTests : EveryScreen
{
    /// <summary>The most key presses that may be needed between two controls of a screen.</summary>
    const int MostPresses = 30;

    /// <summary>A control that can be pressed. In a list, it is identified by its row's number, since lists reuse their rows.</summary>
    readonly record struct Target(SceneObject Object, int Row, string Name);

    readonly List<string> faults = [], way = [];

    SceneObject Canvas => Session<GameCanvas>().Object;

    [Fact]
    public void Keys_reach_every_control_that_a_finger_can_press()
    {
        // Without these settings, the hard gate's dialogs would close at once.
        HardGateConfig.Close(Session<DiContainer>());
        HardGateConfig.SellPass(Session<DiContainer>());
        foreach (var screen in Ways.Keys)
        {
            Open(screen);
            Check(screen.Name);
            // The lesson's bubble may be gone, since any key closes it.
            if (IsHomeClear && screen != typeof(TutorialPopupBubbleUi)) faults.Add($"{screen.Name} doesn't stay");
            ComeHome();
        }
        Check("Home");
        ComeHome();
        CheckSongs();
        CheckBoxes();
        CheckPlay();
        Assert.True(faults.Count == 0, string.Join('\n', faults));
    }

    /// <summary>
    /// After the mouse was used, no control has the focus: the first Enter focuses a button, and the second one presses it.
    /// </summary>
    [Theory]
    [InlineData(typeof(ShopScreen))]
    [InlineData(typeof(SongLeaderboardEvent_BuyGachaTicketsDialog))]
    [InlineData(typeof(BuyGemsFrontendDialog))]
    public void Enter_buys_nothing_on_screens_with_several_prices(Type screen)
    {
        Open(screen);
        // Scrolls past the daily gift, which is free.
        TurnWheel(new(540, 900), -100);
        AssertEnterPaysNothing();
    }

    /// <summary>On their way home or into a song, players press Enter repeatedly, or tap where they have tapped before.</summary>
    [Fact]
    public void Repeated_taps_or_presses_of_Enter_do_not_buy_an_offer_that_opened_by_itself()
    {
        var offers = Menus<ShopOffers>();
        Routine.Start(Menus<ShopItemDialogs>().ShowAtHome(
            Session<ShopSystem>().GetCurrentShopItems().First(item => !offers.Describe(item)!.IsFree)));
        Until(() => IsOpen(typeof(ShopItemDetailsDialog)));
        AssertTapPaysNothing();
        AssertEnterPaysNothing();
        ComeHome();
        // Opens the dialog a first time, since this waits until the tour has begun.
        Open(typeof(TotaliserEvent_BoostBundleDialog));
        ComeHome();
        var tour = Session<UserLiveOpsEvents>().FindAnyTyped<LiveOpsTotaliserEvent>()!.Template!;
        Menus<LiveOpsTotaliserEventsFrontEnd>().ShowBoostBundle(tour, static () => { }, backAvailable: false);
        Until(() => IsOpen(typeof(TotaliserEvent_BoostBundleDialog)));
        AssertTapPaysNothing();
        AssertEnterPaysNothing();
        ComeHome();
        HardGateConfig.Close(Session<DiContainer>());
        HardGateConfig.SellPass(Session<DiContainer>());
        Open(typeof(CampaignBoxesFullHardGateDialog));
        AssertTapPaysNothing();
        AssertEnterPaysNothing();
    }

    [Fact]
    public void Repeated_presses_of_Enter_buy_nothing_until_the_player_waits_for_a_moment()
    {
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency;
        Set(gems, 500);
        Open(typeof(SeasonDialog));
        Press(Find<SeasonDialog>().Object, "Pass");
        for (var presses = 0; presses < 10; presses++) Strike(Key.Enter);
        // On a slow machine, two presses may arrive in one frame, and none in the next.
        for (var pairs = 0; pairs < 3; pairs++)
        {
            foreach (var ago in (double[])[0.3, 0])
                foreach (var isDown in (bool[])[true, false]) Input.Inject(Key.Enter, isDown, Time.Precise - ago);
            Pass(18);
        }
        Assert.True(IsOpen<SeasonPurchasePremiumPassDialog>());
        Assert.Equal(500, Session<UserCurrencies>().GetActualValue(gems));
        Pass(15);
        Strike(Key.Enter);
        Assert.InRange(Session<UserCurrencies>().GetActualValue(gems), 0, 499);
    }

    [Fact]
    public void Even_slow_presses_of_Enter_buy_nothing_until_the_price_has_been_focused_for_one_second()
    {
        var gems = Config.GameConfig.CommonCurrencies.HardCurrency;
        Set(gems, 500);
        Open(typeof(SeasonDialog));
        Press(Find<SeasonDialog>().Object, "Pass");
        // The first press comes too early to focus the price.
        for (var presses = 0; presses < 4; presses++)
        {
            Assert.Equal(500, Session<UserCurrencies>().GetActualValue(gems));
            Strike(Key.Enter);
            Pass(18);
        }
        Assert.InRange(Session<UserCurrencies>().GetActualValue(gems), 0, 499);
    }

    /// <summary>
    /// Enter focuses the song's play button, or the next reward that can be claimed. It focuses neither a price nor the pass.
    /// </summary>
    [Fact]
    public void The_first_press_of_Enter_in_the_tour_or_season_dialog_focuses_the_play_button_or_a_reward()
    {
        Open(typeof(TotaliserEvent_MainDialog));
        Strike(Key.Enter);
        Assert.Equal("Play", Focused!.Name);
        ComeHome();
        var seasons = Session<UserSeasons>();
        Session<Season_SeasonCmds>().RewardPoints(
            seasons.GetPointsRequiredForIndex(3), Session<IRewardSystem>().CreateTransaction(Model.Player.RewardSource.SongEnd));
        for (var level = 0; level < 3; level++)
            Menus<SeasonsFrontEnd>().ClaimLevel(seasons.CreateRewardPointer(level, UserSeasons.RewardType.Free), null, null);
        Open(typeof(SeasonDialog));
        Strike(Key.Enter);
        var lit = Focused!.GetInParents<Season_LevelRewardElement>()!;
        Assert.Equal((3, UserSeasons.LevelStatus.CanClaim), (lit.LevelRewardPointer.LevelIndex, lit.Status));
    }

    /// <summary>The first press only focuses the button with the price, the second one pays.</summary>
    [Fact]
    public void Enter_must_be_pressed_twice_to_continue_a_failed_song_for_a_price()
    {
        foreach (var price in Config.GameConfig.TopOfFunnelConfig.RetryGameplayOptions) price.StarCountBeforeRetryCost = 0;
        Fail(countdown: 10);
        List<UIButton> pressed = [];
        Session<Signal<UIButton.ClickedEvent>>().Add(click => pressed.Add(click.Button));
        AssertTapPaysNothing();
        Strike(Key.Enter);
        Assert.Empty(pressed);
        Strike(Key.Enter);
        Assert.Equal("Continue", Assert.Single(pressed).Name);
    }

    [Fact]
    public void One_tap_continues_a_failed_song_for_free()
    {
        Fail(countdown: 10);
        Assert.Equal("Continue", Assert.Single(TapPrice()).Name);
    }

    void AssertTapPaysNothing() => Assert.Empty(TapPrice());

    /// <returns>The buttons that the tap has pressed.</returns>
    List<UIButton> TapPrice()
    {
        List<UIButton> pressed = [];
        Session<Signal<UIButton.ClickedEvent>>().Add(click => pressed.Add(click.Button));
        var price = Canvas.GetAllInChildren<PriceTint>().Select(static price => price.Object.Get<UIButton>()!).Last(Finger.IsInReach);
        Input.Inject(0, TouchPhase.Began, Finger.MiddleOf(price));
        Frames(2);
        Input.Inject(0, TouchPhase.Ended, Finger.MiddleOf(price));
        Frames(2);
        return pressed;
    }

    void AssertEnterPaysNothing()
    {
        List<UIButton> pressed = [];
        Session<Signal<UIButton.ClickedEvent>>().Add(click => pressed.Add(click.Button));
        Strike(Key.Enter);
        Strike(Key.Enter);
        Assert.Null(Assert.Single(pressed).Get<PriceTint>());
    }

    void CheckSongs()
    {
        var model = Session<ShufflePlayModel>();
        var (first, second) = (model.CurrentBeatmap, model.NextBeatmap);
        foreach (var (notches, expected) in new[] { (-1, second), (1, first) })
        {
            TurnWheel(new(540, 1300), notches);
            if (model.CurrentBeatmap != expected) faults.Add($"Home: the wheel doesn't lead to {expected!.template!.idLabel}");
            Pass(20);
        }
        // Moves the focus to the cover, which keeps it while songs change.
        for (var i = 0; i < MostPresses && !Find<PlaySongScreen>().Object.Find("Song/Row/Focus/Cover/Focus"); i++) Strike(Key.Tab);
        foreach (var (key, expected) in new[] { (Key.Right, second), (Key.Left, first) })
        {
            Strike(key);
            Pass(40);
            if (model.CurrentBeatmap != expected) faults.Add($"Home: {key} doesn't lead to {expected!.template!.idLabel}");
        }
        Open(typeof(OptionsDialog));
        Strike(Key.Right);
        Frames(40);
        if (model.CurrentBeatmap != first) faults.Add("Home: an arrow in a dialog leads to another song");
        ComeHome();
    }

    /// <summary>Checks boxes that let the player choose a song or cards.</summary>
    void CheckBoxes()
    {
        var songs = Session<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3).ToList();
        CheckBox<OpenCaseFlowBeatmapOptionElement>("song", box =>
            (box.beatmapSelection!.beatmapsAreOptions, box.beatmapSelection.beatmaps) = (true, songs));
        var cards = Config.GameConfig.CardBoxes.Select(static entry => entry.card).Where(static card => card!.currency == null).Take(2);
        CheckBox<CardCaseSelectionVisualsElement>("cards", box => (box.cardSelection!.needsToChoose, box.cardSelection.cardOptions) =
            (true, [.. cards.Select(card => new CardAndCountTO(Config.GameConfig.Root) { card = card, count = 2 })]));
    }

    void CheckBox<T>(string label, Action<GachaBoxTO> fill) where T : Component
    {
        Win(new GachaBoxRewardTemplate(Config.GameConfig.Root) { GachaBox = Box(label) });
        fill(Session<UserTransactions>().GetUnseenSteps<GachaBoxTransactionStep>().Single().GachaBox!);
        Until(() => IsOpen<OpenCaseFlow>() && Find<OpenCaseFlow>().GetAllInChildren<T>() is [var option, ..]
            && option.Object.Get<UIButton>()!.FullyInteractable);
        Check(typeof(T).Name);
        ComeHome();
    }

    void CheckPlay()
    {
        Fail(countdown: 0, CheckNext<RhythmGameIntroHUD>);
        Check(nameof(RhythmGameContinueScreen));
        Press(Canvas, "Exit");
        CheckNext<SongResultsScreen>();
        ComeHome();
    }

    /// <summary>Starts a song, and fails at its first tile.</summary>
    void Fail(float countdown, Action? look = null)
    {
        Config.GameConfig.Config.HardGateEnabled = false;
        Config.GameConfig.TopOfFunnelConfig.RetryCountdown = countdown;
        Session<DeviceSettings>().Developer.DebugSettings_SoftFailOverride.Value = SoftFailOverride.ForceOff;
        Press(Find<PlaySongScreen>().Object, "Play");
        Until(IsOpen<RhythmGameIntroHUD>);
        look?.Invoke();
        foreach (var key in (Key[])[Key.A, Key.D]) Input.Inject(key, true);
        Until(() => IsOpen(typeof(RhythmGameContinueScreen)));
    }

    void CheckNext<T>() where T : UIScreen
    {
        Until(() => IsOpen(typeof(T)));
        Check(typeof(T).Name);
    }

    void Check(string screen)
    {
        Pass(10);
        var targets = Touch();
        foreach (var view in Canvas.GetAllInChildren<ScrollView>().Where(IsOnTop))
        {
            var hidden = view.Content!.Area.Size - view.Window.Area.Size;
            if (hidden.X < 1 && hidden.Y < 1) continue;
            if (!FollowsWheel(view)) faults.Add($"{screen}: the wheel doesn't scroll {view.Object.Name}");
            TurnWheel(Center(view.Window.Object), -100);
            targets.UnionWith(Touch());
        }
        foreach (var target in targets)
        {
            // The target's popup may have closed in the meantime.
            if (!target.Object || !target.Object.ActiveInHierarchy) continue;
            // Arrow keys on the cover do the same as these two buttons.
            if (target.Name is "Previous" or "Next" && target.Object.GetInParents<ITurnsWithKeys>() is not null) continue;
            if (!Reach(target)) faults.Add($"{screen}: no key leads to {target.Name} {target.Row}, but to {string.Join(", ", way)}");
            else if (FindCut() is { } cut) faults.Add($"{screen}: {cut} cuts off the frame around {target.Name} {target.Row}");
            else if (!AnswersEnter(Focused!)) faults.Add($"{screen}: {target.Name} {target.Row} doesn't answer Enter");
        }
    }

    /// <summary>
    /// Returns all controls that respond to a finger now. Areas that fill the screen behind a dialog are left out, since they do what the
    /// back key does.
    /// </summary>
    HashSet<Target> Touch()
    {
        HashSet<Target> found = [];
        for (var y = 1900; y > 0; y -= 40)
        for (var x = 20; x < 1080; x += 40)
        {
            var control = Finger.FindHit(new(x, y));
            while (control && control.Get<IPointerClick>() is null) control = control.Parent;
            if (!control || control.Rect!.ScreenArea is { Width: >= 1080, Height: >= 1920 }) continue;
            if (control.Get<UIButton>() is { FullyInteractable: true } || control.Get<InputField>()) found.Add(Name(control));
        }
        return found;
    }

    static Target Name(SceneObject control) => control.GetInParents<IListItem>() is { } row
        ? new(row.RectTransform.Object.GetInParents<FlowBaseScroll>()!.Object, row.Index, control.Name) : new(control, -1, control.Name);

    bool IsOnTop(ScrollView view) => Finger.FindHit(Center(view.Window.Object)) is { } hit && hit.IsChildOf(view.Object);

    /// <summary>Whether the view scrolls down, or to the right, when the wheel is turned towards the player.</summary>
    bool FollowsWheel(ScrollView view)
    {
        TurnWheel(Center(view.Window.Object), 1);
        var before = view.Content!.AnchoredPosition;
        TurnWheel(Center(view.Window.Object), -1);
        var way = view.Content.AnchoredPosition - before;
        return view.Vertical ? way.Y > 1 : way.X < -1;
    }

    /// <summary>
    /// Waits for a number of frames in which the game's time advances. Time stands still while pictures load, which may take many frames on
    /// a busy machine.
    /// </summary>
    static void Pass(int frames)
    {
        while (frames-- > 0)
        {
            var now = Time.Unscaled;
            Until(() => Time.Unscaled > now);
        }
    }

    new static void Strike(Key key)
    {
        Input.Inject(key, true);
        Engine.Frame();
        Input.Inject(key, false);
        // Waits until the focused control has been scrolled into view.
        Pass(8);
    }

    /// <summary>The control with the focus frame around it. Null if there is none.</summary>
    SceneObject? Focused => Canvas.GetAllInChildren<Image>()
        .Where(static image => image.Name == "Focus").Select(static image => image.Object.Parent).FirstOrDefault();

    /// <summary>
    /// Returns a description of the mask that cuts off a part of the focus frame, or null. The glow around the frame may be cut off.
    /// </summary>
    string? FindCut()
    {
        const float Glow = 4;
        var frame = Focused!.Find("Focus")!;
        var area = frame.Rect!.ScreenArea;
        for (var o = frame.Parent; o; o = o.Parent)
        {
            if (o.Get<RectMask>() is not { Enabled: true } mask) continue;
            var window = mask.Rect.ScreenArea;
            var min = window.Min + new Vector2(mask.Padding.X, mask.Padding.Y) - area.Min;
            var max = area.Max - window.Max + new Vector2(mask.Padding.Z, mask.Padding.W);
            if (Math.Max(Math.Max(min.X, min.Y), Math.Max(max.X, max.Y)) > Glow) return $"{o.Name} ({min}, {max})";
        }
        return null;
    }

    static Vector2 Center(SceneObject control) => control.Rect!.ScreenArea.Center;

    /// <summary>
    /// Returns the direction from the focused control to a target. If the target's row doesn't exist yet, the direction leads past the
    /// existing rows.
    /// </summary>
    Vector2 GetWay(Target to)
    {
        var from = Center(Focused!);
        if (to.Row < 0) return Center(to.Object) - from;
        var rows = to.Object.GetAllInChildren<IListItem>().OrderBy(row => Math.Abs(row.Index - to.Row))
            .Select(static row => row.RectTransform.Object).ToList();
        if (Name(rows[0]).Row != to.Row) return 100 * (Center(rows[0]) - Center(rows[^1]));
        return Center(rows[0].GetAllInChildren<UIButton>().First(button => button.Name == to.Name).Object) - from;
    }

    static ScrollView? GetView(SceneObject control) => control.Parent!.GetInParents<ScrollView>();

    /// <summary>
    /// Moves the focus to a target, with the arrow key that points there or the next best one. Uses Tab if the target is in another part of
    /// the screen, or after an arrow key has left the target's list.
    /// </summary>
    bool Reach(Target target)
    {
        HashSet<(Target, Key)> tried = [];
        var view = target.Row < 0 ? GetView(target.Object) : target.Object.Get<ScrollView>();
        var isLost = false;
        Key? turned = null;
        way.Clear();
        for (var presses = 0; presses < MostPresses; presses++)
        {
            if (Focused is not { } from || !from)
            {
                Strike(Key.Tab);
                continue;
            }
            if (Name(from) == target) return true;
            way.Add($"{from.Name} {Name(from).Row}");
            // The focused control was locked and has opened a lesson that explains why. Enter closes the lesson.
            if (from.GetInParents<BaseTutorialPopupUi>() is { } lesson && lesson)
            {
                Strike(Key.Enter);
                tried.Clear();
                continue;
            }
            var there = GetWay(target);
            var (sideways, upright) = (there.X > 0 ? Key.Right : Key.Left, there.Y > 0 ? Key.Up : Key.Down);
            Key[] arrows = Math.Abs(there.X) > Math.Abs(there.Y) ? [sideways, upright] : [upright, sideways];
            var page = arrows[0] is Key.Up or Key.Left ? Key.PageUp : Key.PageDown;
            if (GetView(from) != view || isLost && !view) Strike(Key.Tab);
            // If a page key has scrolled past the target, arrow keys lead back to it: the opposite page key might scroll past it again.
            else if (there.Length() > 3000 && (turned ?? page) == page) Strike((turned = page).Value);
            else
            {
                Strike(arrows.FirstOrDefault(key => tried.Add((Name(from), key)), Key.Tab));
                isLost |= Focused is { } next && GetView(next) != view;
            }
        }
        return false;
    }

    /// <summary>Whether the control responds to Enter. Buttons are locked for the check, so that the press has no other effect.</summary>
    static bool AnswersEnter(SceneObject control)
    {
        if (control.Get<InputField>() is { } field && field)
        {
            Strike(Key.Enter);
            var isFocused = field.IsFocused;
            Strike(Key.Escape);
            return isFocused && !field.IsFocused;
        }
        var button = control.Get<UIButton>()!;
        var (wasLocked, isHeard) = (button.Locked, false);
        void Hear() => isHeard = true;
        button.AddLockedListener(Hear);
        button.Locked = true;
        Strike(Key.Enter);
        button.Locked = wasLocked;
        button.RemoveLockedListener(Hear);
        return isHeard;
    }
}
