/*
 * Plays the box opening screen in a headless engine, frame by frame, and checks what the player
 * sees, hears and is given. A test opens boxes for the player, may alter the resulting transaction
 * step, and hands the unseen steps to the screen through Show. It then either destroys the screen
 * halfway or taps through it to the end with Finish, and compares ownership, card counts and the
 * Seen marks. Waiting goes through Until, which advances frames until a condition holds. Card
 * templates and pickers come from the shared configuration, so tests that alter them put them
 * back.
 */
using Gallery;
using Kestrine.Game.Sound;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.Boxes;
using Kestrine.Screens.PrizeStage;
using Vantor.Platforms;
using Vantor.Sound;

namespace Kestrine.Screens.Tests;

/// <summary>
/// However the opening of a box ends, the player keeps its rewards. They are marked as seen only after they were shown or accepted.
/// </summary>
public sealed class BoxShowTests : IDisposable
{
    readonly PlayerFixture player;
    /// <summary>
    /// The card template whose case choices a test has filled, or null if no test did. Set it
    /// before filling them, so that Dispose can empty them even after a failed assertion.
    /// </summary>
    CardTemplate? wild;

    public BoxShowTests()
    {
        Engine.Start(new HeadlessPlatform(1080, 1920));
        // With a fixed step, each frame adds 1/60 second of game time. The durations measured in
        // the tests therefore depend on the number of frames and not on the speed of the machine.
        Time.Step = 1 / 60.0;
        player = new();
    }

    public void Dispose()
    {
        // Other tests use the same card template.
        wild?.CaseChoices = [];
        Engine.Shutdown();
    }

    [Fact]
    public void A_won_song_is_shown_again_until_the_player_has_watched_it_to_the_end()
    {
        var opened = player.OpenBox("song");
        var song = opened.FindStepOfType<SongAddedTransactionStep>(YesNoAny.Any)!.Beatmap;
        Assert.True(player.Get<UserBeatmaps>().IsOwned(song));

        var interrupted = Show(opened);
        Until(() => interrupted.CurrentBeatmap == song);
        // Ends the show without any acceptance while the song is in view. The player has owned the
        // song since the box was opened, so only the unseen steps can bring it back on screen.
        interrupted.Object.Destroy();
        Frames(2);
        Assert.Equal(2, opened.UnseenStepCount);

        Finish(Show(opened));
        Assert.DoesNotContain(opened, player.Get<UserTransactions>().UnSeenTransactions);
    }

    /// <summary>The box falls, rattles and bursts.</summary>
    [Fact]
    public void A_box_visibly_opens_before_its_song_appears()
    {
        var flow = Show(player.OpenBox("song"));
        Until(() => flow.State == ScreenState.Active);
        // Measured only from the moment the screen is active, so that its own entrance does not
        // count as part of the box's opening.
        var start = Time.Now;
        Until(() => flow.CurrentBeatmap != null);
        Assert.InRange(Time.Now - start, 1, 5);
    }

    [Fact]
    public void A_single_tap_speeds_up_the_opening_of_all_boxes()
    {
        var flow = Show(player.OpenBox("song"), player.OpenBox("song"), player.OpenBox("song"));
        var alone = TimeBox();
        flow.Object.Get<PrizeShowControls>()!.OnPointerDown(null!);
        // The second box is only passed through. Timing the third one proves that the effect of a
        // single tap outlasts the box after it.
        TimeBox();
        // The lower bound is less than one frame, which takes about 0.017 seconds, but it rejects
        // a time of 0, which would mean that the previous box's button was still in view.
        Assert.InRange(TimeBox(), 0.01, alone / 2);

        // Returns the game time until the Accept button is in view, then accepts. The two frames
        // afterwards let the button vanish, or the next call would find it at once.
        double TimeBox()
        {
            var start = Time.Now;
            Until(() => Find<UIButtonText>(flow).Any(static button => button.Name == "Accept"));
            var end = Time.Now;
            flow.Object.Get<PrizeShowControls>()!.Accept();
            Frames(2);
            return end - start;
        }
    }

    [Fact]
    public void A_box_falls_at_normal_speed_even_if_the_previous_box_was_sped_up()
    {
        var flow = Show(player.OpenBox("song"));
        Until(() => flow.State == ScreenState.Active);
        flow.Object.Get<PrizeShowControls>()!.OnPointerDown(null!);
        Finish(flow);

        // Sets up and enters the same screen object again, so a speed left over from the tap would
        // push this opening below one second.
        flow.Setup([new(player.OpenBox("song").FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!)], default);
        flow.Enter();
        Until(() => flow.State == ScreenState.Active);
        var start = Time.Now;
        Until(() => flow.CurrentBeatmap != null);
        Assert.InRange(Time.Now - start, 1, 5);
    }

    [Fact]
    public void The_back_key_closes_the_box_screen_only_at_the_last_box()
    {
        var flow = Show(player.OpenBox("song"), player.OpenBox("song"));
        // The button is still hidden at this point, so inactive children have to be searched too.
        // The test keeps the reference to watch the button come and go.
        var accept = flow.Object.GetAllInChildren<UIButtonText>(includeInactive: true).First(static button => button.Name == "Accept");
        Until(() => accept.Object.Active);
        // A second box is waiting, so the key must have no effect. Ten frames give a wrong
        // reaction time to show.
        flow.OnBackButton();
        Frames(10);
        Assert.True(accept.Object.Active && flow.HasAnotherBoxToOpen);
        flow.Object.Get<PrizeShowControls>()!.Accept();
        // Waits for the button to disappear first. Otherwise the next wait would be satisfied at
        // once by the first box's button.
        Until(() => !accept.Object.Active);
        Until(() => accept.Object.Active);
        flow.OnBackButton();
        Until(() => flow.State == ScreenState.Inactive);
    }

    [Fact]
    public void Different_sounds_are_played_for_a_wished_song_and_for_several_songs_won_together()
    {
        List<string> heard = [];
        var owner = new SceneObject("Listener");
        // Switches are noted with a colon at the end and events by their label, so that the final
        // filter can pick both from everything else that is heard.
        player.Get<EventBus>().AddListener<PostAudioSwitch>(
            posted => heard.Add(posted.AudioSwitch!.switchState == SoundId.Of("wishlist") ? "wished:" : "normal:"), owner);
        player.Get<EventBus>().AddListener<PostAudioEvent>(posted => heard.Add(posted.AudioEvent?.idLabel ?? ""), owner);

        var wished = player.OpenBox("song");
        var box = wished.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!;
        // Giving the box the template labelled "wishlist" is what makes the show post the wishlist
        // switch. The box's contents stay as they are.
        box.box = Config.GameConfig.GachaBoxTemplates.First(static template => template.idLabel == "wishlist");
        Finish(Show(wished));
        Finish(Show(player.OpenBox("song")));
        var two = player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(2).ToList();
        // This provider has no transaction step and is given its two songs directly. The switch is
        // then posted once, followed by one sound for each song.
        Finish(Show(new GachaBoxBoxProvider(null, two)));

        Assert.Equal(
            ["wished:", "SongWon", "normal:", "SongWon", "normal:", "SongOfSeveralWon", "SongOfSeveralWon"],
            heard.Where(static sound => sound.EndsWith(':') || sound.StartsWith("Song")));
    }

    [Fact]
    public void A_box_gives_only_the_song_that_the_player_chooses_and_none_before_the_choice()
    {
        var opened = player.OpenBox("song");
        var step = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!;
        // The list pins down three songs. The query asks for songs not owned yet, so it could give
        // others once one of these is won.
        var songs = player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Take(3).ToList();
        (step.GachaBox!.beatmapSelection!.beatmapsAreOptions, step.GachaBox.beatmapSelection.beatmaps) = (true, songs);

        var interrupted = Show(opened);
        Until(() => Find<OpenCaseFlowBeatmapOptionElement>(interrupted).Length == 3);
        interrupted.Object.Destroy();
        Frames(2);
        Assert.False(step.Seen);
        Assert.DoesNotContain(songs, player.Get<UserBeatmaps>().IsOwned);

        var flow = Show(opened);
        Until(() => Find<OpenCaseFlowBeatmapOptionElement>(flow).Length == 3);
        // Tapping a song only selects it, and the text button then confirms the choice. Single
        // also checks that exactly one such button is in view.
        Find<OpenCaseFlowBeatmapOptionElement>(flow).First(element => element.Beatmap == songs[1]).Object.Get<UIButton>()!.OnTapped();
        Find<UIButtonText>(flow).Single().OnTapped();
        Finish(flow);
        Assert.True(step.Seen);
        // Lists those of the three songs that the player owns, so both a missing song and an
        // additional one fail.
        Assert.Equal([songs[1]], songs.Where(player.Get<UserBeatmaps>().IsOwned));
    }

    [Fact]
    public void Each_cover_still_lands_above_its_name_when_a_second_box_is_opened()
    {
        Transaction[] opened = [player.OpenBox("song"), player.OpenBox("song")];
        // Two groups of three different songs, one for each box, so that the first song of a group
        // shows which box is open.
        var songs = player.Get<CampaignSongsSystem>().GetUnownedBeatmapsInUserCampaignEnumerable().Chunk(3).Take(2).ToList();
        foreach (var (one, options) in opened.Zip(songs))
        {
            var selection = one.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.beatmapSelection!;
            (selection.beatmapsAreOptions, selection.beatmaps) = (true, [.. options]);
        }
        var flow = Show(opened);
        foreach (var options in songs)
        {
            Until(() =>
            {
                // Accepting on each poll moves the show past the song of the previous box until
                // the choices of this one appear.
                flow.Object.Get<PrizeShowControls>()!.Accept();
                return Find<OpenCaseFlowBeatmapOptionElement>(flow).Any(element => element.Beatmap == options[0]);
            });
            // Gives the covers 1.5 seconds of game time to finish flying. Only the horizontal
            // position is compared below, because the cover lies above the name.
            Frames(90);
            var shown = Find<OpenCaseFlowBeatmapOptionElement>(flow);
            Assert.All(shown, static element => Assert.Equal(element.Object.Position.X, element.Cover.Position.X, 0.01));
            shown[0].Object.Get<UIButton>()!.OnTapped();
            Find<UIButtonText>(flow).Single().OnTapped();
        }
    }

    [Fact]
    public void Only_the_chosen_cards_are_given_and_only_once()
    {
        var opened = player.OpenBox("cards");
        var step = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!;
        // Not every box of cards offers a choice, so boxes are opened until one does.
        while (!step.GachaBox.PopulatedRewardHasOptions())
        {
            opened = player.OpenBox("cards");
            step = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!;
        }
        var interrupted = Show(opened);
        Until(() => Find<CardCaseSelectionVisualsElement>(interrupted).Length > 1);
        interrupted.Object.Destroy();
        Frames(2);
        Assert.False(step.Seen);

        // Remembers the first option before the show, together with the number of cards that the
        // player should hold afterwards.
        var chosen = step.GachaBox!.cardSelection!.cardOptions[0];
        var expected = Count(chosen.card!) + chosen.count;
        // A full case opens and uses up its cards.
        var caseTemplate = player.Get<CasesSystem>().GetCaseForCard(chosen.card);
        // With 4 cards held, 3 won and 6 required, the 7 cards fill the case and 1 remains.
        // Currency cards are left out, since Count returns the currency's balance for them.
        if (chosen.card!.currency == null && player.Get<UserCases>().GetCardCountRequiredToOpenCase(caseTemplate) is var required
            && expected >= required) expected -= required;
        var flow = Show(opened);
        Until(() => Find<CardCaseSelectionVisualsElement>(flow).Length > 1);
        // Taps all options in turn, so that further taps follow a choice already made. The first
        // option's cards must still be added just once.
        foreach (var option in Find<CardCaseSelectionVisualsElement>(flow)) option.Object.Get<UIButton>()!.OnTapped();
        Finish(flow);
        Assert.True(step.Seen);
        Assert.Equal(expected, Count(chosen.card));
    }

    [Fact]
    public void Each_kind_of_card_is_shown_going_into_its_case_if_there_is_nothing_to_choose()
    {
        var pickers = Config.GameConfig.CardPickers;
        // Copies the old values as tuples, since the pickers themselves are changed next. This has
        // to happen before the box is opened, because opening it decides on the cards.
        var choices = Array.ConvertAll(pickers, static picker => (picker.numCardTypes, picker.allowChoice));
        foreach (var picker in pickers) (picker.numCardTypes, picker.allowChoice) = (2, false);
        try
        {
            var opened = player.OpenBox("cards");
            var kinds = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.cardSelection!.cardOptions;
            Assert.Equal(2, kinds.Count);
            var flow = Show(opened);
            // Collects the cases over all frames, since a case may be in view for only a part of
            // the show. It can hold more than the expected cards, even null for an element without
            // a template, hence the superset check.
            HashSet<CardTemplate?> filled = [];
            Until(() =>
            {
                filled.UnionWith(Find<CaseOpeningSequenceCaseElement>(flow).Select(static element => element.CaseTemplate?.card));
                return Find<UIButtonText>(flow).Length > 0;
            });
            Assert.Superset(kinds.Select(static kind => kind.card).ToHashSet(), filled);
            Finish(flow);
        }
        finally
        {
            foreach (var (i, picker) in pickers.Index()) (picker.numCardTypes, picker.allowChoice) = choices[i];
        }
    }

    [Fact]
    public void The_tap_that_chooses_cards_does_not_speed_up_the_show()
    {
        var flow = Show(player.OpenBox("cards"));
        // An option that is visible but not yet interactable would ignore the touch.
        Until(() => Find<CardCaseSelectionVisualsElement>(flow) is [var option, ..] && option.Object.Get<UIButton>()!.FullyInteractable);
        var area = Find<CardCaseSelectionVisualsElement>(flow)[0].Rect.ScreenArea;
        // Injects a real touch in the middle of the option instead of calling OnTapped, so that it
        // takes the same path as a finger and could also reach the control that speeds up the
        // show. Press and release need a frame between them.
        Input.Inject(1, TouchPhase.Began, area.Min + area.Size / 2);
        Engine.Frame();
        Input.Inject(1, TouchPhase.Ended, area.Min + area.Size / 2);

        var frames = 0;
        for (; Find<UIButtonText>(flow).Length == 0; frames++) Engine.Frame();
        // At 60 frames per second of game time, the show must last longer than one second after
        // the tap.
        Assert.True(frames > 60, $"Its case was filled after {frames} frames.");
    }

    [Fact]
    public void Cards_and_their_name_disappear_together_even_if_the_animation_is_sped_up()
    {
        var opened = player.OpenBox("cards");
        opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.cardSelection!.needsToChoose = false;
        var flow = Show(opened);
        Until(() => flow.State == ScreenState.Active);
        flow.Object.Get<PrizeShowControls>()!.OnPointerDown(null!);
        Until(() => Find<UIButtonText>(flow).Length > 0);
        // One second for the fade to end. Some canvas group of the cards must then have reached 0
        // instead of stopping halfway.
        Frames(60);
        var told = Find<CardCaseSelectionVisualsElement>(flow)[0].Object.GetAllInChildren<CanvasGroup>();
        Assert.Contains(told, static group => group.Alpha == 0);
    }

    [Fact]
    public void The_number_of_cards_is_shown_before_they_go_into_their_case()
    {
        var opened = player.OpenBox("cards");
        var selection = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.cardSelection!;
        (selection.needsToChoose, selection.cardOptions[0].count) = (false, 60);
        var flow = Show(opened);
        // Checks the title at the moment the case appears, when the cards have yet to go into it.
        Until(() => Find<CaseOpeningSequenceCaseElement>(flow).Length > 0);
        Assert.Contains(Find<TamberText>(flow), static text => text.Name == "Title" && text.Text.Contains("60"));
    }

    [Fact]
    public void The_sound_changes_with_the_progress_of_flying_cards()
    {
        var opened = player.OpenBox("cards");
        var selection = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!.GachaBox!.cardSelection!;
        selection.needsToChoose = false;
        var card = selection.cardOptions[0].card!;
        List<float> heard = [];
        player.Get<EventBus>().AddListener<PostAudioRTPC>(posted => heard.Add(posted.Value), new SceneObject("Listener"));
        // The show posts the progress only for a card that has such a parameter. The template is
        // shared, so the parameter is removed again even if the show fails.
        card.FlockSeqPercentAudioRTPC = new() { rtpcId = 1 };
        try { Finish(Show(opened)); }
        finally { card.FlockSeqPercentAudioRTPC = null; }
        // The flight must first reset the parameter to 0, since an earlier flight may have left it at 1.
        Assert.Equal((0, 1), (heard[0], heard[^1]));
        // Being equal to its own sorted copy means that the progress never falls on its way from 0
        // to 1.
        Assert.Equal(heard.Order(), heard);
    }

    [Fact]
    public void Wild_cards_offer_the_same_six_cases_each_time()
    {
        // Unlocks further venues, since the first one has songs of few kinds.
        var stars = Config.GameConfig.CommonCurrencies.StarsCurrency!;
        player.Client.Execute(new Cheat_MorvicAudit(player.Root) { cheat = CheatType.Currency, value1 = 100, longvalue1 = stars.id });
        // Claims one milestone after another until 100 stars reach no further one.
        while (player.Get<StarMilestonesSystem>().GetFirstClaimableMilestone(100) is { } milestone)
            player.Client.Execute(new ClaimStarMilestone_MorvicAudit(player.Root) { milestone = milestone });
        var opened = player.OpenBox("cards");
        var step = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!;
        var selection = step.GachaBox!.cardSelection!;
        (selection.needsToChoose, selection.cardOptions[0].count) = (false, 1);
        wild = selection.cardOptions[0].card!;
        var open = Config.GameConfig.CaseSettings.allCardBoxes.Where(player.Get<CasesSystem>().CanGetMoreCasesOfType);
        wild.CaseChoices = [.. open.Where(entry => entry.card != wild && entry.card!.currency == null)];
        // With six or fewer choices, an offer of six would not show that a selection was made and
        // then kept.
        Assert.True(wild.CaseChoices.Length > 6);
        var count = selection.cardOptions[0].count;

        var interrupted = Show(opened);
        Until(() => FindCases(interrupted).Length > 0);
        // Has to be a list, since the elements are read now and destroyed below.
        var offered = FindCases(interrupted).Select(static element => element.CaseTemplate).ToList();
        Assert.Equal(6, offered.Distinct().Count());
        interrupted.Object.Destroy();
        Frames(2);

        var flow = Show(opened);
        Until(() => FindCases(flow).Length > 0);
        // Compares the order as well, which is why index 4 means the same case in both shows.
        Assert.Equal(offered, FindCases(flow).Select(static element => element.CaseTemplate));
        var chosen = offered[4]!.card!;
        var before = Count(chosen);
        FindCases(flow)[4].Object.Get<UIButton>()!.OnTapped();
        Finish(flow);
        Assert.Equal(before + count, Count(chosen));
    }

    [Fact]
    public void Wild_cards_can_still_be_put_into_one_case_when_no_case_needs_more_cards()
    {
        var opened = player.OpenBox("cards");
        var step = opened.FindStepOfType<GachaBoxTransactionStep>(YesNoAny.Any)!;
        var selection = step.GachaBox!.cardSelection!;
        selection.needsToChoose = false;
        wild = selection.cardOptions[0].card!;
        wild.CaseChoices = [.. Config.GameConfig.CaseSettings.allCardBoxes.Where(entry => entry.card != wild
            && entry.card!.currency == null)];
        // An empty list leaves no case that can take more cards.
        player.Get<CasesSystem>().DebugTesting_SetAll_CanAddMoreCards([]);
        var flow = Show(opened);
        Until(() => FindCases(flow).Length > 0);
        // Assert.Single returns the only element, so this checks that just one case is offered and
        // taps it.
        Assert.Single(FindCases(flow))!.Object.Get<UIButton>()!.OnTapped();
        Finish(flow);
        Assert.True(step.Seen);
    }

    /// <summary>
    /// Only cases with a button can be chosen. Those that merely show cards going in have none and
    /// are left out.
    /// </summary>
    static CaseOpeningSequenceCaseElement[] FindCases(OpenCaseFlow flow) =>
        [.. Find<CaseOpeningSequenceCaseElement>(flow).Where(static element => element.Object.Get<UIButton>())];

    [Fact]
    public void The_counter_of_a_full_case_starts_again_with_the_remaining_cards()
    {
        var template = Assets.Load<Template>("screens/boxes/journey_case")!;
        var element = player.Get<VantorFactory>().InstantiateFromPrefab<CaseOpeningSequenceCaseElement>(template.Original)!;
        var latin = Config.GameConfig.CardBoxes.First(static entry => entry.countRequiredToOpenCase is [6, 10, ..]);
        // This case takes 6 cards the first time and 10 the next. From 4, one more card gives "5 /
        // 6". Three more make 8, which fills the case and leaves 2 of 10. The last 8 complete
        // those 10, and only this second filling brings up HowOften.
        element.Setup(latin, 4, 6, 4);
        element.OnCardLandedInside(1);
        Assert.Equal((0, "5 / 6"), (element.BoxFilledCount, GetCounter(element)));
        element.OnCardLandedInside(3);
        Assert.Equal((1, "2 / 10"), (element.BoxFilledCount, GetCounter(element)));

        var howOften = element.Object.Find("Filled/HowOften")!;
        Assert.False(howOften.Active);
        element.OnCardLandedInside(8);
        Assert.True(howOften.Active);
    }

    static string GetCounter(CaseOpeningSequenceCaseElement element) =>
        element.Object.GetAllInChildren<TamberText>(true).Single(static text => text.Name == "Counter").Text;

    [Fact]
    public void A_box_keeps_the_material_values_that_its_configured_look_does_not_set()
    {
        var box = player.Get<VantorFactory>()
            .InstantiateFromPrefab<GachaBox3DVisual>(Assets.Load<Template>("screens/boxes/record_case")!.Original)!;
        // A value of -1 means "not set", while 0 is a real value. The colours are written as red,
        // green, blue and alpha, and the first one exceeds the range of int, hence the unchecked
        // cast.
        BoxOpeningVisual look = new(player.Root)
        {
            Tint1 = unchecked((int)0xFF0000FF), Tint2 = 0x00FF00FF, Smoothness = -1, Metalness = 0, SSSLevel = -1,
        };
        box.ApplyVisualPreLoaded(look, default);

        PropertyBlock body = Find("Shell").Overrides!, trim = Find("Rim").Overrides!;
        int first = Shader.Property("_Color"), second = Shader.Property("_Color2");
        // The shell takes both tints, but the rim only the second one. Smoothness leaves no
        // override behind, so the material's own value stays in force, whereas a metalness of 0 is
        // written.
        Assert.Equal((Color.FromRgba(0xFF0000FF), Color.FromRgba(0x00FF00FF)), (body.GetColor(first), body.GetColor(second)));
        Assert.Equal((false, Color.FromRgba(0x00FF00FF)), (trim.Has(first), trim.GetColor(second)));
        Assert.Equal((false, true), (body.Has(Shader.Property("_Glossiness")), body.Has(Shader.Property("_Metallic"))));
        Assert.False(Find("Sign/Decal").Enabled);

        Renderer Find(string part) => box.Object.Find("Turned/Body/" + part)!.Get<Renderer>()!;
    }

    /// <summary>
    /// The player's cards of this kind. Cards for coins and gems are paid out at once, so the currency's amount is returned for them.
    /// </summary>
    int Count(CardTemplate card) => card.currency is { } currency ? player.Get<UserCurrencies>().GetActualValue(currency)
        : player.Get<UserCases>().GetCardAndCount(card)?.count ?? 0;

    /// <summary>
    /// Takes only the steps not seen yet, which is how a test can show an interrupted box again
    /// with the same transaction.
    /// </summary>
    OpenCaseFlow Show(params Transaction[] opened)
    {
        var steps = opened.SelectMany(static one => one.FindUnseenStepsOfType<GachaBoxTransactionStep>());
        return Show([.. steps.Select(static step => new GachaBoxBoxProvider(step))]);
    }

    OpenCaseFlow Show(params GachaBoxBoxProvider[] boxes)
    {
        var flow = player.AddDialog<OpenCaseFlow>("screens/boxes/open_case_flow");
        flow.Setup(boxes, default);
        flow.Enter();
        return flow;
    }

    /// <summary>
    /// Inactive children are not included, so tests can wait for an element to come into view by
    /// checking the length.
    /// </summary>
    static T[] Find<T>(OpenCaseFlow flow) where T : Component => flow.Object.GetAllInChildren<T>();

    /// <summary>Accepts whatever the box's screen shows until the screen has closed.</summary>
    static void Finish(OpenCaseFlow flow)
    {
        Frames(2);
        Until(() =>
        {
            // Accepts on each poll, since a show with several boxes or songs needs more than one
            // acceptance before it closes.
            flow.Object.Get<PrizeShowControls>()!.Accept();
            return flow.State == ScreenState.Inactive;
        });
    }

    static void Until(Func<bool> condition) => Eventually.Await(condition, Engine.Frame);

    static void Frames(int count) => EngineFrames.Pass(count);
}
