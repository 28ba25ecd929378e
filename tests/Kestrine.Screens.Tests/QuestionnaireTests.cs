/*
 * Drives the questionnaire screens through a running session and checks what the player sees,
 * hears and has reported. A test usually takes the first configured questionnaire, edits that
 * object in place, starts Show as a routine and lets Until wait for the page to appear. The edits
 * come before Show, so the page is built from them. Tests that tap or press also wait for
 * InteractionLocker to be released, while those that only read the page wait just for its
 * elements.
 */
using Kestrine.Game.Sound;
using Kestrine.Screens.FirstRun;
using Kestrine.Tests;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Tests;

public sealed class QuestionnaireTests : MenusTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_question_without_a_suitable_page_is_skipped(bool isLast)
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        // The visualId matches no page, so this question cannot be displayed and its only answer
        // decides what follows. With a null nextQuestion the questionnaire ends at once; otherwise
        // the shipped first question comes next.
        QuestionnaireQuestionTemplate broken = new(shipped.Root)
        {
            visualType = QuestionnaireVisualType.Basic, visualId = "nobody's",
            answers = [new(shipped.Root) { nextQuestion = isLast ? null : shipped.firstQuestion }],
        };
        var isComplete = false;
        Routine.Start(Menus<QuestionnaireController>()
            .Show(new(shipped.Root) { id = shipped.id, prefab = shipped.prefab, firstQuestion = broken }, () => isComplete = true));
        // Only the case with a following question puts a page on screen, so only there is a Skip
        // needed to finish. In the other case completion must come without any input.
        if (!isLast)
        {
            Until(() => SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().Any() && !Session<InteractionLocker>().Locked);
            Press(SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First().Object, "Skip");
        }
        Until(() => isComplete && IsHome());
        // The loading screen with the message about looking for songs must be closed, even for players who already own songs.
        Assert.False(Session<Kestrine.Game.UI.Loading.LoadingScreenController>().Showing);
    }

    [Fact]
    public void The_tap_sound_of_an_answer_depends_on_how_many_times_it_is_selected()
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        var sounds = Config.AudioConfig.AudioEvents.Take(3).ToArray();
        // All answers get the same three sounds, so it does not matter which element is found
        // first below.
        foreach (var answer in shipped.firstQuestion!.answers) answer.clickedAudioStepEvents = sounds;
        Routine.Start(Menus<QuestionnaireController>().Show(shipped, () => { }));
        Until(() => SceneObject.FindAll<QuestionnaireAnswerElement>().Any() && !Session<InteractionLocker>().Locked);
        List<AudioEvent?> heard = [];
        // Listening starts once the page is open, which keeps sounds posted while it opened out of
        // the list.
        Session<EventBus>().AddListener<PostAudioEvent>(posted => heard.Add(posted.AudioEvent));
        var button = SceneObject.FindAll<QuestionnaireAnswerElement>().First().GetInChildren<UIButtonText>(true)!;
        for (var i = 0; i < 3; i++) button.OnTapped();
        // The sound index is the selection level after the tap: the first tap gives 1, the second
        // 2, and the third wraps to 0 because it deselects the answer.
        Assert.Equal([sounds[1], sounds[2], sounds[0]], heard);
    }

    [Fact]
    public void A_questionnaire_can_show_the_number_of_the_current_page()
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        (shipped.displayProgress, shipped.maxNumPages, shipped.firstQuestion!.PageNumber) = (true, 3, 2);
        Routine.Start(Menus<QuestionnaireController>().Show(shipped, () => { }));
        Until(() => SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().Any());
        Assert.Contains(SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First().Object.GetAllInChildren<TamberText>(),
            static text => text.Text == "2 of 3");
    }

    [Fact]
    public void The_option_reverseQuestionsHalfTheTime_always_reverses_the_answers()
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        var question = shipped.firstQuestion!;
        (question.shuffleQuestions, question.reverseQuestionsHalfTheTime) = (false, true);
        Routine.Start(Menus<QuestionnaireController>().Show(shipped, () => { }));
        Until(() => SceneObject.FindAll<QuestionnaireAnswerElement>().Any() && !Session<InteractionLocker>().Locked);
        var page = SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First();
        // One pass could not tell a fixed reversal from a random one. If the order were a coin
        // toss, eight passes would all come out reversed only once in 256 runs. Shuffling is off,
        // so the expected order is exact.
        for (var i = 0; i < 8; i++)
        {
            page.Setup(shipped, question, (_, _) => { }, _ => { });
            // The previous answers are only destroyed at the end of the frame.
            var answers = page.Object.GetAllInChildren<QuestionnaireAnswerElement>().TakeLast(question.answers.Length);
            Assert.Equal(question.answers.Reverse(), answers.Select(static answer => answer.AnswerTemplate));
        }
    }

    [Fact]
    public void An_answer_has_the_colours_that_the_configuration_gives_it()
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        shipped.firstQuestion!.answers[0].gradient =
            new(shipped.Root) { AlphaKeys = [new(shipped.Root) { Alpha = 1 }], ColorKeys = [new(shipped.Root) { Color = "FFC14D" }] };
        Routine.Start(Menus<QuestionnaireController>().Show(shipped, () => { }));
        Until(() => SceneObject.FindAll<QuestionnaireAnswerElement>().Any());
        // Gradients are collected from all answers, so Assert.Single also proves that the answers
        // without a configured gradient have none. The one colour key FFC14D with alpha 1
        // evaluates to FFC14DFF.
        var coloured = SceneObject.FindAll<QuestionnaireAnswerElement>()
            .SelectMany(static answer => answer.Object.GetAllInChildren<GradientCore>());
        Assert.Equal(Color.FromRgba(0xFFC14DFF), Assert.Single(coloured).Gradient!.Evaluate(0));
    }

    [Fact]
    public void Analytics_contain_how_much_the_player_likes_each_chosen_answer()
    {
        Reports reports = new(Session<DiContainer>());
        void Answer(string button, params int[] tapped)
        {
            // The second run must not begin until the first questionnaire has closed, or the
            // lookups below could find the old page.
            Until(IsHome);
            Routine.Start(Menus<QuestionnaireController>().Show(Config.GameConfig.Questionnaires[0]));
            Until(() => SceneObject.FindAll<QuestionnaireAnswerElement>().Any() && !Session<InteractionLocker>().Locked);
            var page = SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First().Object;
            var answers = page.GetAllInChildren<QuestionnaireAnswerElement>().ToArray();
            foreach (var index in tapped) answers[index].GetInChildren<UIButtonText>(true)!.OnTapped();
            Press(page, button);
        }

        // The first tap chooses an answer, the second one marks it as loved, and the third one removes it.
        Answer("Continue", 1, 0, 2, 0, 2, 2);
        Answer("Skip", 1);
        // In the first run answer 1 is tapped once (level 1), answer 0 twice (level 2) and answer
        // 2 three times, so it is gone. The rows follow the order of choosing, not the index. In
        // the second run Skip yields a single row with id -1, and the tapped answer 1 is not
        // reported.
        Assert.Equal([(1, "band:1"), (0, "electronic:2"), (-1, "skip:1")], reports.Of("tutorial.progress")
            .Where(static report => Equals(report.Get("tutorial_flow"), "taste"))
            .Select(static report => (report.Get("tutorial_phase_id"), report.Get("tutorial_phase_name"))));
    }

    [Theory]
    [InlineData(1, 3, "Choose what your first songs should be like", "1 of 3 chosen")]
    [InlineData(1, -1, "Choose as many as you like", "Love one? Tap it again")]
    [InlineData(2, -1, "Choose at least 2", "Love one? Tap it again")]
    public void A_question_says_how_many_answers_can_be_chosen(int min, int max, string first, string then)
    {
        // A maximum of -1 means no limit, so the text then names only the minimum, or no number at
        // all when that is 1.
        var shipped = Config.GameConfig.Questionnaires[0];
        (shipped.firstQuestion!.multiChoiceSettings!.MinChoices, shipped.firstQuestion.multiChoiceSettings.MaxChoices) = (min, max);
        Routine.Start(Menus<QuestionnaireController>().Show(shipped, () => { }));
        Until(() => SceneObject.FindAll<QuestionnaireAnswerElement>().Any() && !Session<InteractionLocker>().Locked);
        var page = SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First().Object;
        bool Says(string text) => page.GetAllInChildren<TamberText>().Any(label => label.Text == text);
        Assert.True(Says(first));
        page.GetAllInChildren<QuestionnaireAnswerElement>().First().GetInChildren<UIButtonText>(true)!.OnTapped();
        // After one tap a limited question shows its count, 1 of 3, while an unlimited one shows
        // the hint about loving an answer.
        Assert.True(Says(then));
        // Exactly one answer is chosen here, which satisfies a minimum of 1 but not of 2, so
        // Continue must stay disabled in the last case.
        Assert.Equal(min < 2, page.GetAllInChildren<UIButton>().First(static button => button.Name == "Continue").Interactable);
    }
}
