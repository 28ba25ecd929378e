namespace Kestrine.Online.Rpc;

/// <summary>The player's identity for the server: a ticket that is renewed in time.</summary>
public interface IAuthentication
{
    Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, CancellationToken token);
    void SignOut();
    /// <summary>Waits for a sign-in that is under way, renews the ticket if that is due, and returns the result.</summary>
    Task<AuthResult> RefreshingAuthAsync(CancellationToken token);
    AuthTicket? AuthTicket { get; }
    string? Clide => AuthTicket?.Clide;
    bool Authorised => AuthTicket is { Authorised: true };
    string? Veskor => AuthTicket?.Veskor;
}

/// <summary>Requests tickets from the service that issues them.</summary>
public interface IAuthenticator
{
    /// <param name="applyAuth">Sets the ticket with which further requests of the sign-in are sent. Null removes it.</param>
    Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token);
    Task<RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token);

    /// <param name="Ticket">Null if there is no new ticket.</param>
    readonly record struct RefreshTicketResult(string? Ticket, DateTimeOffset ExpiryTime);
}

/// <summary>How to sign in. Only the authenticator knows the content.</summary>
public interface IAuthConfig;

/// <summary>The server to connect to, and how to sign in there.</summary>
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

    /// <summary>Whether the ticket expires within the margin. If its expiry time is too large for a date, it never expires.</summary>
    public bool IsNearExpiry(TimeSpan margin) =>
        ExpiryTime <= DateTimeOffset.MaxValue.ToUnixTimeMilliseconds()
        && DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() >= ExpiryTime - margin.TotalMilliseconds;

    public void Refresh(string newTicket, long expiry)
    {
        Ticket = newTicket;
        ExpiryTime = expiry;
    }

    /// <summary>For logs. Contains neither the ticket nor the credential.</summary>
    public override string ToString() => $"status: Authorised: {Authorised}, Clide: {Clide}";
}

public sealed record AuthResult(AuthResult.Code code, AuthTicket? ticket = null)
{
    public enum Code { NA, Ok, Failed, Offline }

    public static readonly AuthResult FailedResult = new(Code.Failed), OfflineResult = new(Code.Offline);

    public bool IsSuccess => code == Code.Ok;

    public static AuthResult SuccessResult(AuthTicket ticket) => new(Code.Ok, ticket);
}
