using Kestrine.Game.UI.Images;

namespace Kestrine.Screens.Elements;

/// <summary>The icon that a totaliser event's notes carry.</summary>
public sealed class TotaliserEvent_IconElement : Component
{
    [Authored] StreamableImageUI? eventIcon = null;

    public void Setup(LiveOpsTotaliserEvent? evt)
    {
        if (evt != null) Setup(evt.Template);
    }

    /// <summary>Shows the event's icon. Without an event or an icon, the previous one is removed.</summary>
    public void Setup(LiveOpsTotaliserEventTemplate? template)
    {
        if (eventIcon) eventIcon.Load(template?.tileIcon);
    }
}
