/*
 * Starts a play of the action's song, or of the selected one if the action names none, by
 * dispatching a setup built for it.
 */
using Kestrine.Game.Sound;
using Kestrine.Game.Start;
using Kestrine.Game.Tutorials;
using System.Collections;

namespace Kestrine.Screens.Play;

sealed class GoToRhythmGameActionRunner(
    PlaySetups playSetups, FrontendStateData frontendState, AppMusicSelector appMusicSelector, UserLocalisedCampaigns localisedCampaigns,
    Signal<GotoRhythmGame_Event> gotoRhythmGame)
    : BaseActionRunner<GoToRhythmGameAction>
{
    public override void PrepareFor(ActionRequest request) => request.Output_ShouldCancelNormalFlow = true;

    protected override IEnumerator? RunAction(GoToRhythmGameAction action, ActionRequest request)
    {
        // With neither song there is nothing to start, so no signal is dispatched. Null means that
        // the caller gets no coroutine to wait for.
        if ((action.song ?? frontendState.SelectedBeatmap) is not { } beatmap) return null;
        if (beatmap.Song is { } song) appMusicSelector.SetSongFromFtue(song);
        var setup = playSetups.Create(beatmap);
        setup.HideExitDuringIntro = true;
        setup.SongSelectSource = SongSelectSourceType.SongCollection;
        // The override template chosen by Create is kept only while the player has a current
        // campaign.
        if (!localisedCampaigns.HasCurrentCampaign()) setup.BeatmapOverrideTemplate = null;
        gotoRhythmGame.Dispatch(new(setup));
        return null;
    }
}
