using Kestrine.Online.Rpc;

namespace Kestrine.Online.Payments;

/// <summary>Sends commands to the server's payment service.</summary>
public interface IPaymentService
{
    /// <summary>Whether the game is connected and the player has signed in.</summary>
    bool IsOnline { get; }
    /// <summary>Sends a command. The routine ends when the command is answered.</summary>
    Routine? ExecuteCoroutine(IRpcCommand cmd);
}

/// <summary>Provides the analytics context that is sent with each request.</summary>
public interface IPaymentAnalytics
{
    Model.Commands.AnalyticsContextTO? ContextTO { get; }
}

/// <summary>Provides the analytics context of the third event model.</summary>
public interface IPaymentAnalyticsV3
{
    Model.Analytics.AnalyticsContextTO? ContextTO { get; }
}
