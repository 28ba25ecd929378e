using Kestrine.Online.Rpc;

namespace Kestrine.Online.Payments;

/// <summary>The way to the server's payment service.</summary>
public interface IPaymentService
{
    /// <summary>Whether the game is connected and the player has signed in.</summary>
    bool IsOnline { get; }
    /// <summary>The routine ends with the command's answer.</summary>
    Routine? ExecuteCoroutine(IRpcCommand cmd);
}

/// <summary>Says who a request concerns, for analytics.</summary>
public interface IPaymentAnalytics
{
    Model.Commands.AnalyticsContextTO? ContextTO { get; }
}

/// <summary>Provides the analytics context of the third event model.</summary>
public interface IPaymentAnalyticsV3
{
    Model.Analytics.AnalyticsContextTO? ContextTO { get; }
}
