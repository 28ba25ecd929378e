using Kestrine.Game.Social;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Players;

/// <summary>The root of a banner's template. Banners that were won in a season can show the level that the player reached.</summary>
public sealed class CallingCardVisualsElement : UIElement
{
    [Inject(Optional = true)] readonly UserSeasons? userSeasons = null;
    [Inject(Optional = true)] readonly CallingCardSystem? callingCardSystem = null;

    [Authored] StreamableImageUI? streamableImage = null;
    [Authored] TamberText? seasonLevelLabel = null;
    [Authored] CmsModifiableElement[] modifiableElements = [];

    CallingCardTemplate? callingCardTemplate;
    CallingCardTO? callingCard;

    public bool IsSeasonLevelLabelSet => seasonLevelLabel;

    public void Setup(CallingCardTemplate template, CallingCardTO? callingCard)
    {
        // If the new banner has no picture, the template's own picture is kept, but a picture of the last banner is removed.
        if (streamableImage && (template.streamedImage ?? callingCardTemplate?.streamedImage) != null)
            streamableImage.Load(template.streamedImage);
        callingCardTemplate = template;
        this.callingCard = callingCard;
        Refresh();
    }

    /// <summary>Chooses the player's banner, or a starting banner if they have none. Call <see cref="Refresh"/> to show it.</summary>
    public void GenerateCallingCardInfo(SocialPlayer? player)
    {
        if (player == null) return;
        callingCard = player.Visuals?.callingCard is { template: not null } own ? own : null;
        callingCardTemplate = callingCard?.template ?? callingCardSystem?.GenerateStartingBannerFromPlayerClide(player.Clide);
    }

    public void Refresh()
    {
        if (callingCardTemplate is not { } template) return;
        ApplyModifications(template);
        if (!seasonLevelLabel) return;
        seasonLevelLabel.Object.Active = template.showsSeasonLevel;
        seasonLevelLabel.SetLoc((callingCard?.seasonLevel ?? userSeasons?.LevelIndex ?? 0) + 1);
    }

    /// <summary>Applies the colours that the configuration sets for this banner.</summary>
    public void ApplyModifications(CallingCardTemplate template)
    {
        foreach (var modifier in template.visualModifiers ?? [])
            foreach (var element in modifiableElements) element.Modify(modifier);
    }
}
