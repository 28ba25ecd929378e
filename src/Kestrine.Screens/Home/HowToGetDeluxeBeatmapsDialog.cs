using Kestrine.Screens.PrizeStage;

using static Kestrine.Screens.Collection.SongCollectionController;

namespace Kestrine.Screens.Home;

/// <summary>Explains what deluxe songs are, and how to win them.</summary>
public sealed class HowToGetDeluxeBeatmapsDialog : UIDialog
{
    [Inject] readonly DeluxeBeatmaps deluxeBeatmaps = null!;
    [Inject] readonly UserBeatmaps userBeatmaps = null!;

    [Authored] GachaBox2DElement? gachaBox = null;
    [Authored] DeluxeModeFeatureUnlocksElement? featureUnlocksElement = null;
    [Authored] UIButton[] infoButtons = [], continueButtons = [], backButtons = [];

    Action? onClose, onContinue;

    [Inject]
    void Listen()
    {
        infoButtons.TryAddListener(() => screenManager!.RequestDialog<DeluxeUnlockedStandaloneDialog>(
            static dialog => dialog.Setup(showExplained: true)));
        AddExits(() => Leave(onClose), backButtons);
        continueButtons.TryAddListener(() => Leave(onContinue, ShowSongs));
    }

    void Leave(Action? first, Action? afterwards = null)
    {
        if (!CanClose()) return;
        first?.Invoke();
        Close(afterwards);
    }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (gachaBox) gachaBox.Setup(Array.Find(gameConfig!.GachaBoxTemplates, static box => box.idLabel == "deluxe"));
    }

    /// <param name="onContinue">Called before the collection opens.</param>
    public void Setup(Action? onClose = null, Action? onContinue = null)
    {
        this.onClose = onClose;
        this.onContinue = onContinue;
        var isUnlocked = deluxeBeatmaps.IsDeluxeFeatureUnlocked();
        GameObjectUtils.SetActiveIfExists(featureUnlocksElement, !isUnlocked);
        foreach (var button in continueButtons) button.Object.Active = isUnlocked;
    }

    /// <summary>
    /// Opens the collection with the songs whose deluxe versions the player can earn. If there are none, shows all deluxe songs.
    /// </summary>
    void ShowSongs() => eventBus.Fire(userBeatmaps.Songs.Exists(owned => deluxeBeatmaps.CanEarnDeluxeVersionOf(owned.template))
        ? new JumpToSongCollectionEvent { FilterTypeToSet = SongCollectionFilterType.SongsWithDeluxeBeatmapsNotUnlockedYet }
        : new JumpToSongCollectionEvent { FiltersToSet = [], BeatmapVariantTypeToSet = BeatmapVariantType.Promode });
}
