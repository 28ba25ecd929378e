using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Totaliser;

/// <summary>The sign that a totaliser's notes carry.</summary>
public sealed class TotaliserEvent_IconElement : Component
{
    [Authored] StreamableImageUI? eventIcon = null;

    public void Setup(LiveOpsTotaliserEvent? evt) => Setup(evt?.Template);

    /// <summary>An event without a sign of its own doesn't keep that of the one before.</summary>
    public void Setup(LiveOpsTotaliserEventTemplate? template)
    {
        if (eventIcon && template != null) eventIcon.Load(template.tileIcon);
    }
}
