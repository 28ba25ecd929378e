namespace Quillon.Base.Async;

/// <summary>One occurrence of an error, which a library passes to an error handler.</summary>
public interface IErrorIncident
{
    int ErrorCode { get; }
    /// <summary>The message that the player sees.</summary>
    string FriendlyMessage { get; }
    /// <summary>The message for developers.</summary>
    string? DebugMessage { get; }
}

/// <summary>Decides how an error is handled, and what the player is told.</summary>
public interface IErrorHandling
{
    void Throw(IErrorIncident errorIncident);
}

public class ErrorIncident(int code, string? friendlyMessage, string? debugMsg) : IErrorIncident
{
    public virtual int ErrorCode { get; } = code;
    public virtual string FriendlyMessage { get; } = friendlyMessage ?? $"Error {code}";
    public virtual string? DebugMessage { get; } = debugMsg;

    public override string ToString() => $"{GetType().Name}: {ErrorCode} {FriendlyMessage}. DebugMessage: {DebugMessage}";
}
