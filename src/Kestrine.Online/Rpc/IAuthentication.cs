namespace Kestrine.Online.Rpc;

/// <summary>Who the player is for the server, as one ticket that is renewed in time.</summary>
public interface IAuthentication
{
    Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, CancellationToken token);
    void SignOut();
    /// <summary>Waits for a sign-in that is under way, renews the ticket when that is due, and says how it stands.</summary>
    Task<AuthResult> RefreshingAuthAsync(CancellationToken token);
    AuthTicket? AuthTicket { get; }
    string? Clide => AuthTicket?.Clide;
    bool Authorised => AuthTicket is { Authorised: true };
    string? Veskor => AuthTicket?.Veskor;
}

/// <summary>Gets tickets from whoever issues them.</summary>
public interface IAuthenticator
{
    /// <param name="applyAuth">Sets the current ticket, or null, at once, for requests that are part of the sign-in.</param>
    Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token);
    Task<RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token);

    /// <param name="Ticket">Null when there is no new one.</param>
    readonly record struct RefreshTicketResult(string? Ticket, DateTimeOffset ExpiryTime);
}

/// <summary>How to sign in; only the authenticator looks inside.</summary>
public interface IAuthConfig;

/// <summary>Where to connect, and as whom.</summary>
public sealed record Login(Gateway.EndPointConfig? EndPoint, IAuthConfig? AuthConfig = null);

public sealed class AuthTicket
{
    public string? Ticket;
    /// <summary>The player's id.</summary>
    public string? Clide;
    /// <summary>The device's credential at the login service.</summary>
    public string? Veskor;
    /// <summary>Milliseconds since 1970, UTC.</summary>
    public long ExpiryTime;

    public bool Authorised => !string.IsNullOrEmpty(Ticket);

    public bool IsExpired() => IsNearExpiry(TimeSpan.Zero);
    public bool IsNearExpiry() => IsNearExpiry(TimeSpan.FromMinutes(1));

    /// <summary>A ticket whose expiry time is beyond the last possible date never expires.</summary>
    public bool IsNearExpiry(TimeSpan margin) =>
        ExpiryTime <= DateTimeOffset.MaxValue.ToUnixTimeMilliseconds()
        && DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() >= ExpiryTime - margin.TotalMilliseconds;

    public void Refresh(string newTicket, long expiry)
    {
        Ticket = newTicket;
        ExpiryTime = expiry;
    }

    /// <summary>For logs: neither the ticket nor the credential.</summary>
    public override string ToString() => $"status: Authorised: {Authorised}, Clide: {Clide}";
}

public sealed record AuthResult(AuthResult.Code code, AuthTicket? ticket = null)
{
    public enum Code { NA, Ok, Failed, Offline }

    public static readonly AuthResult FailedResult = new(Code.Failed), OfflineResult = new(Code.Offline);

    public bool IsSuccess => code == Code.Ok;

    public static AuthResult SuccessResult(AuthTicket ticket) => new(Code.Ok, ticket);
}
