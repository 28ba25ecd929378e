using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;
using Vantor.Animation;
using Vantor.UI;

namespace Kestrine.Screens.Boxes;

// Songs: one that was won, with its music and colours, or several to choose from.
public sealed partial class OpenCaseFlow
{
    [Inject(Optional = true)] readonly Signal<LikedBeatmapsUpdatedEvent>? likedBeatmapsUpdatedEvent = null;

    [Authored] SceneObject songPanel = null!;
    [Authored] CanvasGroup songPanelGroup = null!;
    [Authored] SongInfoElement songInfoElement = null!;
    /// <summary>The cover jumps out of the crate, or grows in its place.</summary>
    [Authored] FlowMotion songReveal = null!, chosenSongReveal = null!;
    [Authored] FlowMotion songLeaves = null!;
    [Authored] OpenCaseFlowBeatmapOptions beatmapOptions = null!;

    void HideSong()
    {
        songLeaves.RestoreToOriginalState();
        songPanel.Active = false;
    }

    /// <summary>Draws it once where nobody sees it: a first cover, and letters of a new size, take time that would be missed at the burst.</summary>
    IEnumerator PrepareSong(BeatmapTemplate beatmap)
    {
        songPanel.Active = true;
        songPanelGroup.Alpha = 0.004f;
        songInfoElement.Setup(beatmap);
        yield return null;
        songPanelGroup.Alpha = 1;
        songPanel.Active = false;
    }

    IEnumerator RevealSongs(GachaBoxBoxProvider box)
    {
        var songs = box.Songs;
        var settings = gameConfig!.GachaBoxSettings;
        var ownSounds = box.IsWishlistBox ? settings.OpeningSequenceAudioSwitchWishlist : settings.OpeningSequenceAudioSwitchNormal;
        if (ownSounds != null) eventBus.Fire(new PostAudioSwitch(ownSounds));
        // The song was wished for, and is no longer.
        if (box.IsWishlistBox) likedBeatmapsUpdatedEvent?.Dispatch(new(-1, -1));
        for (var i = 0; i < songs.Count; i++)
        {
            if (i == 0) LeaveStage();
            yield return RevealSong(songs[i], songReveal, songs.Count - i - 1);
        }
        // The songs are the player's already: here they have seen them.
        if (box.Step is { } step) rewardHelper.SendTransactionStepsSeenAudit([step, .. box.StepsWithin<SongAddedTransactionStep>()]);
    }

    IEnumerator RevealSong(BeatmapTemplate beatmap, FlowMotion reveal, int moreInBox)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box beatmap flow -", beatmap.idLabel);
        CurrentBeatmap = beatmap;
        PlayMusic(beatmap);
        HideSong();
        songPanel.Active = true;
        songInfoElement.Setup(beatmap);
        yield return Run(reveal);

        var left = moreInBox + boxProviders.Count - boxIndex - 1;
        beatmapsLeftObject.Active = left > 0;
        beatmapsLeftLabel.SetLoc(left);
        yield return WaitForAccept(left > 0 ? "open-record-box-open-next" : "open-record-box-continue");
        if (left == 0) yield break;
        eventBus.Fire(new CloseRecordBoxForNextPull());
        beatmapsLeftObject.Active = false;
        yield return Run(songLeaves);
    }

    void PlayMusic(BeatmapTemplate beatmap)
    {
        if (beatmap.Song is { } song) appMusicSelector?.SelectMusic(song);
    }

    /// <summary>The box stays the player's until the rules have given them the song of their choice.</summary>
    IEnumerator ChooseBeatmap(GachaBoxBoxProvider box)
    {
        Logger.LogCh(OpeningChannel, "Showing gacha box beatmap option flow");
        appMusicSelector?.StopMusic();
        LeaveStage();
        while (box is { Step: { Seen: false } step, BeatmapOptions: { Count: > 0 } options })
        {
            beatmapOptions.Object.Active = true;
            beatmapOptions.Setup(options, PlayMusic);
            Canvas.ForceUpdate();
            foreach (var element in beatmapOptions.Elements)
                StartRoutine(Fly(element.Cover, InBox, new(element.Cover.Position, 1, 0), Ease.OutCubic));
            while (beatmapOptions.ChosenOption == null) yield return null;
            var chosen = beatmapOptions.ChosenOption;
            List<uint> offered = [.. options.Select(option => option.id)];
            ChooseBeatmapOption_MorvicAudit audit = new(gameConfig!.Root) { transactionId = step.Uid, beatmapId = chosen.id };
            var given = morvicClient.ExecuteAndCaptureEvent<Transaction>(audit);
            beatmapOptions.Object.Active = false;
            if (given.Value?.FindStepOfType<SongAddedTransactionStep>(YesNoAny.Any)?.Beatmap == chosen)
            {
                yield return RevealSong(chosen, chosenSongReveal, 0);
                yield break;
            }
            // The player has got that song elsewhere meanwhile, and chooses among others. A choice that was merely refused comes again another time.
            if (step.Seen || box.BeatmapOptions.Select(option => option.id).SequenceEqual(offered)) yield break;
        }
    }
}
