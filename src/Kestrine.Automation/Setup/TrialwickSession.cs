namespace Kestrine.Automation.Setup;

/// <summary>The id of one run.</summary>
public sealed class TrialwickSession
{
    public Guid SessionId { get; set; } = Guid.NewGuid();
}
