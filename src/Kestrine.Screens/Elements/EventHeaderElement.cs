using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Elements;

/// <summary>Shows an event's name, and the time that is left.</summary>
public class EventHeaderElement : UIElement
{
    [Authored] protected List<TamberText> nameLabels = [];
    [Authored] protected List<TimeElement> timeLeftElements = [];

    List<string>? kindNames;

    /// <summary>Shows an event. If it has no name of its own, the labels name the kind of event.</summary>
    public virtual void Setup(BaseLiveOpsEventTemplate? template)
    {
        // Remembers the labels' original texts, which name the kind of event. The same labels may show an event with a name first, and then
        // one without.
        kindNames ??= nameLabels.ConvertAll(static label => label.LocalisedKey);
        foreach (var (label, kind) in nameLabels.Zip(kindNames))
            if (template?.nameTxt != "") label.TrySetUnlocalisedText(template?.nameTxt);
            else if (kind != "") label.SetLoc(kind);
    }

    public virtual void SetEndTimeDisplay(DateTime time)
    {
        foreach (var element in timeLeftElements) element.InitialiseWithDebugOffset(time);
    }
}

/// <summary>The header of a showdown, with a banner in its own colours, and the days on which it takes place.</summary>
public sealed class LiveOpsLeaderboardEventHeaderElement : EventHeaderElement
{
    [Authored] StreamableImageUI? bannerImage = null;
    [Authored] GradientCore? bannerGradient = null;
    [Authored] List<TamberText> dateLabels = [];

    /// <summary>The banner's original colours, used for showdowns that have no colours of their own.</summary>
    Gradient? plainBanner;

    public override void Setup(BaseLiveOpsEventTemplate? template)
    {
        base.Setup(template);
        if (template is not LiveOpsLeaderboardEventTemplate showdown) return;
        if (bannerImage) bannerImage.Load(showdown.bannerImage);
        if (bannerGradient)
        {
            plainBanner ??= bannerGradient.Gradient;
            bannerGradient.Gradient = showdown.bannerGradient?.ToGradient() ?? plainBanner;
        }
        foreach (var label in dateLabels)
            if (showdown.datesDetails is { } dates) label.SetLoc(dates);
            else label.TrySetUnlocalisedText(showdown.datesDetailsTxt);
    }
}
