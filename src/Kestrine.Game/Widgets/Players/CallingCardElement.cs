using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Players;

/// <summary>A player's banner. Those that were won in a season can say how far the player came.</summary>
public sealed class CallingCardElement : UIElement
{
    [Inject(Optional = true)] readonly UserSeasons? userSeasons = null;

    [Authored] StreamableImageUI streamableImage = null!;
    [Authored] TamberText? seasonLevelLabel = null;

    public void Setup(CallingCardTO? callingCard) => Setup(callingCard?.template, callingCard);

    public void Setup(CallingCardTemplate? template, CallingCardTO? callingCard = null)
    {
        streamableImage.Load(template?.streamedImage);
        if (!seasonLevelLabel) return;
        seasonLevelLabel.Object.Active = template?.showsSeasonLevel == true;
        seasonLevelLabel.SetLoc((callingCard?.seasonLevel ?? userSeasons?.LevelIndex ?? 0) + 1);
    }

    public void CleanupLoadedAsset() => streamableImage.Cleanup();
}
