/*
 * Keeps the template that Setup receives, and shows its details with a countdown to the scheduled
 * start.
 */
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Screens.Elements;

namespace Kestrine.Screens.Totaliser;

/// <summary>Shows the next totaliser event, and when it begins.</summary>
public sealed class TotaliserEventComingSoonElement : UIElement
{
    [Inject] readonly KestrineTime time = null!;
    [Inject] readonly LiveOpsEventSchedules schedules = null!;

    [Authored] TotaliserEvent_InfoElement infoElement = null!;
    [Authored] TimeElement timeElement = null!;

    public LiveOpsTotaliserEventTemplate? Template { get; private set; }
    /// <summary>
    /// False until Setup has run. The start itself counts: an event that starts at 12:00:00 is due
    /// at 12:00:00, not a moment later.
    /// </summary>
    public bool IsDue => Template != null && time.Timestamp >= schedules.GetUtcStartTime(Template);

    public void Setup(LiveOpsTotaliserEventTemplate template)
    {
        Template = template;
        infoElement.Setup(template);
        timeElement.InitialiseWithDebugOffset(schedules.GetUtcStartTime(template));
    }
}
