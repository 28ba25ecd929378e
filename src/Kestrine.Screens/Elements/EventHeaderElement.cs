using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.UI.Images;
using Quillon.UI.Flow;
using Vantor.Animation;

namespace Kestrine.Screens.Elements;

/// <summary>What an event is called, and how long it goes on.</summary>
public class EventHeaderElement : UIElement
{
    [Authored] protected List<TamberText> nameLabels = [];
    [Authored] protected List<TimeElement> timeLeftElements = [];

    List<string>? kindNames;

    /// <summary>An event without a name of its own is called by its kind, as the labels say already.</summary>
    public virtual void Setup(BaseLiveOpsEventTemplate? template)
    {
        // The template's texts are kept, since a dialog shows one event after another.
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

/// <summary>A showdown has a banner in its own colours, and tells on which days it takes place.</summary>
public sealed class LiveOpsLeaderboardEventHeaderElement : EventHeaderElement
{
    [Authored] StreamableImageUI? bannerImage = null;
    [Authored] GradientCore? bannerGradient = null;
    [Authored] List<TamberText> dateLabels = [];

    /// <summary>For a showdown without colours of its own, which mustn't wear those of the one shown before.</summary>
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
