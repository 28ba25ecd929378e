/*
 * Fills whichever parts of an event's display are present from the event's template, and recolours
 * them. The overload for an event adds the end time and passes the template on to the other, which
 * does the rest. The original colours are kept from the first tint on, so that the element can
 * show several events in turn.
 */
using Kestrine.Game.UI.Images;
using Kestrine.Game.UI.Looks;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Elements;

/// <summary>Shows a totaliser event's name, picture, icon and colour. Every part is optional.</summary>
public sealed class TotaliserEvent_InfoElement : UIElement, ITotaliserEventInfo
{
    [Inject] readonly GameConfig gameConfig = null!;

    [Authored] EventHeaderElement? headerElement = null;
    [Authored] TamberText? eventDescriptionText = null;
    [Authored] TotaliserEvent_IconElement[] eventIcons = [];
    [Authored] StreamableImageUI? uiBackgroundImage = null;
    [Authored] Graphic[] tileColorTint = [];
    [Authored] GradientCore[] tileColourTintGradients = [];

    (Color[] Colours, Gradient?[] Gradients)? authored;

    public void Setup(LiveOpsTotaliserEvent? evt)
    {
        if (evt == null) return;
        if (headerElement) headerElement.SetEndTimeDisplay(evt.EventEndTime);
        Setup(evt.Template);
    }

    public void Setup(LiveOpsTotaliserEventTemplate? template)
    {
        // Without a template everything stays as it was, including the colours.
        if (template == null) return;
        if (headerElement) headerElement.Setup(template);
        if (eventDescriptionText)
        {
            eventDescriptionText.Object.Active = template.eventDescriptionTxt != "";
            eventDescriptionText.TrySetUnlocalisedText(template.eventDescriptionTxt);
        }
        foreach (var icon in eventIcons) icon.Setup(template);
        if (uiBackgroundImage) uiBackgroundImage.Load(template.uiBackgroundImage);
        Tint(template.GetTileRimColour(gameConfig));
    }

    /// <summary>Tints the element in the event's colour. For an event without a colour, restores the original colours.</summary>
    void Tint(Color? tint)
    {
        // Runs before the first change below, so it captures the authored colours. Later calls
        // reuse them instead of reading tinted ones.
        var (colours, gradients) = authored ??= (
            Array.ConvertAll(tileColorTint, static graphic => graphic.Color),
            Array.ConvertAll(tileColourTintGradients, static core => core.Gradient));
        foreach (var (i, graphic) in tileColorTint.Index()) graphic.Color = tint ?? colours[i];
        // Starts from the stored gradient, not the current one, so a second event's tint doesn't
        // mix with the first's.
        foreach (var (i, core) in tileColourTintGradients.Index())
            core.Gradient = tint is { } colour ? gradients[i].TintGradient(colour) : gradients[i];
    }
}
