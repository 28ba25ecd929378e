/*
 * Fills whichever display parts are assigned, from a running event or from its template alone. The
 * event overload only adds the end time to the header and then hands over to the template
 * overload, which does all the other work. A caller that has just a template therefore sets no end
 * time. A null argument returns early and leaves what is already shown.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Kestrine.Screens.Events;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Totaliser;

/// <summary>What a totaliser looks like: its name, its picture, its sign and its colour. Every part can be left out.</summary>
public sealed class TotaliserEvent_InfoElement : UIElement, ITotaliserEventInfo
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] EventHeaderElement? headerElement = null;
    [Authored] TamberText? eventDescriptionText = null;
    [Authored] TotaliserEvent_IconElement[] eventIcons = [];
    [Authored] StreamableImageUI? uiBackgroundImage = null;
    [Authored] Graphic[] tileColorTint = [];
    [Authored] GradientCore[] tileColourTintGradients = [];

    public void Setup(LiveOpsTotaliserEvent? evt)
    {
        if (evt == null) return;
        if (headerElement) headerElement.SetEndTimeDisplay(evt.EventEndTime);
        Setup(evt.Template);
    }

    public void Setup(LiveOpsTotaliserEventTemplate? template)
    {
        if (template == null) return;
        if (headerElement) headerElement.Setup(template);
        if (eventDescriptionText)
        {
            eventDescriptionText.Object.Active = template.eventDescriptionTxt != "";
            eventDescriptionText.TrySetUnlocalisedText(template.eventDescriptionTxt);
        }
        foreach (var icon in eventIcons) icon.Setup(template);
        if (uiBackgroundImage) uiBackgroundImage.Load(template.uiBackgroundImage);
        // A template without a rim colour ends the method here, so the graphics and gradients keep
        // their present colours. Steps that don't depend on the tint must stay above this line.
        if (template.GetTileRimColour(gameConfig) is not { } tint) return;
        foreach (var graphic in tileColorTint) graphic.Color = tint;
        // A gradient is replaced only if TintGradient returns one; on null the current gradient
        // stays.
        foreach (var graphic in tileColourTintGradients)
            if (graphic.Gradient.TintGradient(tint) is { } tinted) graphic.Gradient = tinted;
    }
}
