using System.Collections;
using Kestrine.Game.Sound;
using Kestrine.Game.Widgets.Songs;

namespace Kestrine.Screens.Journey;

/// <summary>
/// The songs that a venue brings: while it is the one in the middle of the road they are heard, one after another, with their cards.
/// </summary>
public sealed class StarMilestonesScreenVenueSongPreviewElement : UIElement
{
    [Inject] readonly GameConfig gameConfig = null!;
    [Inject] readonly AppMusicSelector appMusicSelector = null!;
    [Inject] readonly CampaignSongsSystem campaignSongsSystem = null!;

    [Authored] SceneObject toShowAndHide = null!;
    [Authored] SongInfoElement songInfo = null!;
    [Authored] FlowMotion animStart = null!, animEnd = null!;

    Routine? preview;
    /// <summary>A venue that the player comes back to goes on with its next song.</summary>
    int nextSong;

    protected override void OnCreated() => toShowAndHide.Active = false;

    protected override void OnDisabled()
    {
        preview = null;
        toShowAndHide.Active = false;
    }

    /// <param name="venue">One that brings songs; null ends it.</param>
    public void Play(VenueTemplate? venue)
    {
        preview?.Stop();
        preview = null;
        if (!Object.ActiveInHierarchy) return;
        preview = StartRoutine(
            venue == null ? HideCard() : PlayInTurns([.. campaignSongsSystem.GetNewBeatmapsUnlockedInVenueEnumerable(venue)]));
    }

    IEnumerator PlayInTurns(BeatmapTemplate[] songs)
    {
        while (true)
        {
            var song = songs[nextSong++ % songs.Length];
            songInfo.Setup(song);
            appMusicSelector.SelectMusic(song.Song);
            toShowAndHide.Active = true;
            animEnd.Skip();
            animEnd.RestoreToOriginalState();
            animStart.PlayFromStart();
            for (var end = Time.Now + Math.Max(1, gameConfig.FrontEndConfig.StarMilestoneScreenSongPreviewLenSecs); Time.Now < end;)
                yield return null;
            yield return HideCard();
        }
    }

    IEnumerator HideCard()
    {
        if (!toShowAndHide.Active) yield break;
        yield return animEnd.PlayCoroutine(SequenceEventActions.PlayFromStart);
        toShowAndHide.Active = false;
    }
}
