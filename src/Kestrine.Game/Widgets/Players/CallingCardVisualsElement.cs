using Kestrine.Game.Social;
using Kestrine.Game.UI.Images;

namespace Kestrine.Game.Widgets.Players;

/// <summary>The root of a banner's template. Banners that were won in a season can say how far the player came.</summary>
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
        // A banner without a picture keeps the template's, but not the one of the last banner.
        if (streamableImage && (template.streamedImage ?? callingCardTemplate?.streamedImage) != null)
            streamableImage.Load(template.streamedImage);
        callingCardTemplate = template;
        this.callingCard = callingCard;
        Refresh();
    }

    /// <summary>Takes on the banner of a player, or the one that they began with. <see cref="Refresh"/> shows it.</summary>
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

    /// <summary>Applies the banner's own colours.</summary>
    public void ApplyModifications(CallingCardTemplate template)
    {
        foreach (var modifier in template.visualModifiers ?? [])
            foreach (var element in modifiableElements) element.Modify(modifier);
    }
}
