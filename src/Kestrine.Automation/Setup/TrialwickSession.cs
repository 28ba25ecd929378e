namespace Kestrine.Automation.Setup;

/// <summary>Names one run among all others.</summary>
public sealed class TrialwickSession
{
    public Guid SessionId { get; set; } = Guid.NewGuid();
}
