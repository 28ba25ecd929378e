using System.Collections;
using Kestrine.Game.Widgets.Songs;
using Kestrine.Screens.Menu;

namespace Kestrine.Screens.Home;

/// <summary>Lets the player choose between the standard and the deluxe version of the selected song.</summary>
public sealed class PlaySongScreenSongTypeSelect : UIDialog
{
    [Inject] readonly PlaySongScreenModel playSongScreenModel = null!;
    [Inject] readonly PlaySongScreenController playSongScreenController = null!;
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;

    [Authored] SongInfoElement songInfoElement = null!;
    [Authored] SongTypeSelectElement? standardElement = null;
    [Authored] SongTypeSelectElement? deluxeElement = null;
    [Authored] UIButton[] backButtons = [];
    /// <summary>Seconds until the dialog closes after a choice, so that the player can see what they chose.</summary>
    [Authored] float autoCloseDelay = 0.35f;
    /// <summary>The sounds of the buttons for the standard and the deluxe version. 0 keeps the button's own sound.</summary>
    [Authored] uint standardReleaseSound = 0, deluxeReleaseSound = 0;

    [Inject]
    void Listen()
    {
        AddExits(backButtons);
        if (!standardElement || !deluxeElement) return;
        standardElement.Selected = deluxeElement.Selected = beatmap => coroutineRunner.StartCoroutine(Select(beatmap));
    }

    public void Setup()
    {
        if (playSongScreenModel.CurrentBeatmapTemplate is not { } beatmap) return;
        songInfoElement.Setup(beatmap);
        if (!standardElement || !deluxeElement) return;
        var isDeluxe = beatmap.GetBeatmapType() == BeatmapVariantType.Promode;
        standardElement.Setup(isDeluxe ? deluxeBeatmaps.GetCampaignVersion(beatmap) : beatmap, deluxeType: false);
        deluxeElement.Setup(isDeluxe ? beatmap : deluxeBeatmaps.GetDeluxeVersion(beatmap), deluxeType: true);
        standardElement.SetOnTappedAudio(standardReleaseSound);
        deluxeElement.SetOnTappedAudio(deluxeReleaseSound);
        standardElement.SetSelected(!isDeluxe);
        deluxeElement.SetSelected(isDeluxe);
    }

    protected override void OnTransitionInComplete()
    {
        base.OnTransitionInComplete();
        if (playSongScreenModel.CurrentBeatmapTemplate == null) TryClose();
    }

    IEnumerator Select(BeatmapTemplate beatmap)
    {
        using var locked = eventBus.LockInteraction("PlaySongScreenSongTypeSelect");
        // After requesting the dialog, the player may have switched to another song with another finger.
        playSongScreenController.SetSong(beatmap, SongSelectSourceType.SongCollection, playAudio: true);
        Setup();
        yield return new WaitSeconds(autoCloseDelay);
        if (this) Close();
    }
}
