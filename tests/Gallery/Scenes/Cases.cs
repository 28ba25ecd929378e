/*
 * Shows the case inventory and the songs of one case as still dialogs. Each Build creates a
 * PlayerFixture, adds a dialog to it and enters the dialog, after any cards or setup it needs.
 */
using Kestrine.Rules.Boxes;
using Kestrine.Screens.Boxes;

namespace Gallery.Scenes;

/// <summary>All cases of a player who has some cards.</summary>
public sealed class Cases : GalleryScene
{
    public override float Duration => 1;

    public override void Build()
    {
        PlayerFixture player = new();
        for (var i = 0; i < 4; i++) player.OpenBox("cards");
        player.AddDialog<CaseInventoryDialog>("screens/boxes/case_inventory_dialog").Enter();
    }
}

/// <summary>The songs that one case can contain.</summary>
public sealed class CaseSongs : GalleryScene
{
    public override float Duration => 1;

    public override void Build()
    {
        PlayerFixture player = new(static container => container.BindSignal<CaseSongInfoChangedEvent>());
        var dialog = player.AddDialog<CaseSongInfoDialog>("screens/boxes/case_song_info_dialog");
        // Takes the first case with at least one available song, so the list isn't empty. First
        // throws if no case qualifies.
        dialog.Setup(Config.GameConfig.CaseSettings.allCardBoxes.First(
            entry => player.Get<CasesSystem>().GetAllUnlockData(entry) is { AvailableSongs.Count: > 0 }));
        dialog.Enter();
    }
}
