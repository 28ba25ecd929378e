namespace Quillon.Base.Async;

/// <summary>One occurrence of an error, as libraries hand it to error handlers.</summary>
public interface IErrorIncident
{
    int ErrorCode { get; }
    /// <summary>For the player.</summary>
    string FriendlyMessage { get; }
    /// <summary>For developers.</summary>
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
