/*
 * Fills one line of a showdown's list from a ShowdownRow, and does nothing if an equal row is
 * already shown.
 */
namespace Kestrine.Screens.Events;

/// <summary>Somebody's place in a showdown.</summary>
public sealed class ShowdownRowElement : UIElement
{
    [Inject] readonly VantorFactory vantorFactory = null!;

    [Authored] TamberText position = null!, playerName = null!, score = null!;
    [Authored] Image icon = null!;
    [Authored] Sprite ownIcon = null!;
    [Authored] SceneObject ownBackground = null!;

    ShowdownRow? shown;

    public void Setup(ShowdownRow row)
    {
        if (row == shown) return;
        if (row.IsUser) icon.Sprite = ownIcon;
        else if (row.Icon is { } picture && picture.id != shown?.Icon?.id)
            vantorFactory.LoadAsync<Sprite>(picture, sprite =>
            {
                // The load may end after the element is destroyed or shows another row, so the id
                // is compared again.
                if (this && shown?.Icon?.id == picture.id && sprite) icon.Sprite = sprite;
            });
        // Set only now, since the icon check above needs the previous row.
        shown = row;
        // Who hasn't played yet has no place.
        if (row.Score > 0) position.SetLoc(row.Position);
        else position.TrySetUnlocalisedText("–");
        if (row.Name is { } name) playerName.TrySetUnlocalisedText(name);
        else playerName.SetLoc("event-showdown-you");
        score.SetLoc(row.Score);
        ownBackground.Active = row.IsUser;
    }
}
