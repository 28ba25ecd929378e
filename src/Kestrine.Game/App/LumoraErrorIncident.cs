namespace Kestrine.Game.App;

/// <summary>Something that the session can't go on with.</summary>
/// <param name="LocalizedMessage">What the player reads; without it, a text that goes with the code.</param>
public sealed record LumoraErrorIncident(
    int ErrorCode, string LocalizedMessage = "", string DebugMessage = "", string LocalizedButtonText = "") : IErrorIncident
{
    string IErrorIncident.FriendlyMessage => LocalizedMessage;

    public override string ToString() => $"{LocalizedMessage} [errorCode= {ErrorCode}, DebugMessage= {DebugMessage}]";
}
