/*
 * Fills a fixed layout with the question, the selected song and two answers, and passes a tap on
 * either answer to HandleAnswerSelected.
 */
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.FirstRun;

/// <summary>Asks about the song that the player has chosen last: yes or no.</summary>
public sealed class BeatmapQuestionnaireVisual : QuestionnaireVisual
{
    [Inject] readonly FrontendStateData frontendStateData = null!;

    [Authored] TamberText? titleLabel = null;
    [Authored] SongInfoElement songInfo = null!;
    [Authored] QuestionnaireAnswerElement yesElement = null!, noElement = null!;

    protected override void Setup()
    {
        if (titleLabel) titleLabel.SetLoc(questionTemplate.questionLoc);
        if (frontendStateData.SelectedBeatmap is { } beatmap) songInfo.Setup(beatmap);
        // The order in the template matters: yes comes first, no second. Fewer than two answers
        // would fail here.
        yesElement.Setup(questionTemplate.answers[0], HandleAnswerSelected);
        noElement.Setup(questionTemplate.answers[1], HandleAnswerSelected);
    }
}
