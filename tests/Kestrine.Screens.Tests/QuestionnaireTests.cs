using Kestrine.Screens.FirstRun;
using Vantor;

namespace Kestrine.Screens.Tests;

public sealed class QuestionnaireTests : MenusTest
{
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_question_that_nothing_can_show_is_passed_over(bool isLast)
    {
        var shipped = Config.GameConfig.Questionnaires[0];
        QuestionnaireQuestionTemplate broken = new(shipped.Root)
        {
            visualType = QuestionnaireVisualType.Basic, visualId = "nobody's", answers = [new(shipped.Root) { nextQuestion = isLast ? null : shipped.firstQuestion }],
        };
        var isComplete = false;
        Routine.Start(Menus<QuestionnaireController>().Show(new(shipped.Root) { id = shipped.id, prefab = shipped.prefab, firstQuestion = broken }, () => isComplete = true)!);
        if (!isLast)
        {
            Until(() => SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().Any() && !Session<InteractionLocker>().Locked);
            Press(SceneObject.FindAll<MultiChoiceQuestionnaireVisual>().First().Object, "Skip");
        }
        Until(() => isComplete && IsHome());
        // Whoever has songs already saw others being looked for, and that is over.
        Assert.False(Session<Kestrine.Game.UI.Loading.LoadingScreenController>().Showing);
    }
}
