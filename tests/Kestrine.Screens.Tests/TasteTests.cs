using Kestrine.Rules.Rewards;
using Kestrine.Rules.Songs;
using Kestrine.Screens.FirstRun;
using Kestrine.Screens.Settings;

namespace Kestrine.Screens.Tests;

/// <summary>The player's music preferences in the settings.</summary>
public sealed class TasteTests : MenusTest
{
    [Fact]
    public void Music_preferences_are_sorted_by_weight_and_new_answers_restart_the_game()
    {
        var settings = Config.GameConfig.OptionsUiSettings;
        // Keeps only two answers, since others may have the same tags.
        var answers = settings.ChangeMusicPreferenceDialogQuestion!.answers = settings.ChangeMusicPreferenceDialogQuestion.answers[..2];
        var love = settings.MusicPreferenceWeight3dpThresholdForSuperLike;
        var scores = Session<UserCampaignSongsProfile>().WeightingScores;
        scores.Clear();
        foreach (var (answer, weight) in answers.Zip([love - 1, love]))
            scores.Add(new() { tag = answer.weightingTagModifiers[0].tag, weight3dp = weight });
        Session<ScreenManager>().RequestDialog<OptionsDialog>();
        Until(IsOpen<OptionsDialog>);
        Press(Find<OptionsDialog>().Object, "Taste");
        Until(IsOpen<ChangeMusicPreferenceDialog>);
        var dialog = Find<ChangeMusicPreferenceDialog>().Object;
        static bool IsLoved(Component tile) => tile.GetAllInChildren<FlowMultiToggle>().Any(static state => state["Selected2"]);
        Assert.Equal([(answers[1], true), (answers[0], false)],
            dialog.GetAllInChildren<QuestionnaireAnswerElement>().Select(static tile => (tile.AnswerTemplate, IsLoved(tile))));

        var before = SessionContext.Current;
        IntroQuestionnaireDialog Ask()
        {
            Press(dialog, "Change");
            IntroQuestionnaireDialog? questions = null;
            Until(() => SceneObject.FindAll<IntroQuestionnaireDialog>() is [{ State: ScreenState.Active } open]
                && !Session<InteractionLocker>().Locked && (questions = open));
            return questions!;
        }

        // Closing the questions without an answer changes nothing.
        var (unanswered, changes) = (Ask(), Session<UserCurrencies>().MusicPreferenceChangeCurrencyAmount);
        Press(unanswered.Object, "Cross");
        Until(() => !unanswered && !Session<InteractionLocker>().Locked);
        Assert.Equal(changes, Session<UserCurrencies>().MusicPreferenceChangeCurrencyAmount);

        var questions = Ask();
        questions.GetAllInChildren<QuestionnaireAnswerElement>()[0].GetInChildren<UIButtonText>(true)!.OnTapped();
        Press(questions.Object, "Continue");
        Until(() => SessionContext.Current is { } next && next && next != before);
        var favourite = Session<UserCampaignSongsProfile>().WeightingScores.MaxBy(static score => score.weight3dp)!;
        Assert.Equal(answers[0].weightingTagModifiers[0].tag, favourite.tag);
    }

    [Fact]
    public void A_questionnaire_that_was_answered_before_opens_without_its_greeting()
    {
        Session<UserCampaignSongsProfile>().WeightingScores.Add(new() { weight3dp = 1 });
        var questions = Menus<VantorFactory>().InstantiateUIScreen<IntroQuestionnaireDialog>(Template.Parse("questions", """
            <Template id="questions" extends="screens/dialog">
              <IntroQuestionnaireDialog intoSeq="#." introRoot="#Greeting"/><FlowChain/><Object name="Greeting"/>
            </Template>
            """).Original, Menus<GameCanvas>().DialogLayer)!;
        questions.Enter();
        Until(() => !questions.Object.FindInChildren("Greeting")!.Active);
        Assert.True(questions.Object.Active);
    }
}
