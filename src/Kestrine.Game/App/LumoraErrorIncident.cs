namespace Kestrine.Game.App;

/// <summary>An error after which the session can't continue.</summary>
/// <param name="LocalizedMessage">The text for the player. If empty, the error code's default text is shown.</param>
public sealed record LumoraErrorIncident(
    int ErrorCode, string LocalizedMessage = "", string DebugMessage = "", string LocalizedButtonText = "") : IErrorIncident
{
    string IErrorIncident.FriendlyMessage => LocalizedMessage;

    public override string ToString() => $"{LocalizedMessage} [errorCode= {ErrorCode}, DebugMessage= {DebugMessage}]";
}
