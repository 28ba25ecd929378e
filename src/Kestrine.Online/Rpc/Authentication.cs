namespace Kestrine.Online.Rpc;

/// <summary>Keeps the player's ticket. All callers wait for the same sign-in or renewal. For the main thread only.</summary>
/// <param name="refreshTicketTime">A ticket is renewed this long before it expires. Zero means half an hour.</param>
public sealed class Authentication(IAuthenticator authenticator, TimeSpan refreshTicketTime) : IAuthentication
{
    readonly TimeSpan margin = refreshTicketTime == TimeSpan.Zero ? TimeSpan.FromMinutes(30) : refreshTicketTime;
    IAuthConfig? authConfig;
    /// <summary>The last sign-in or renewal; null when signed out.</summary>
    Task<AuthResult>? authTask;
    /// <summary>Counts sign-ins and sign-outs, so that the late result of an earlier sign-in is ignored.</summary>
    int session;

    public AuthTicket? AuthTicket { get; private set; }

    public Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, CancellationToken token)
    {
        this.authConfig = authConfig;
        session++;
        return authTask = SignIn(token);
    }

    async Task<AuthResult> SignIn(CancellationToken token)
    {
        var session = this.session;
        var result = await authenticator.AuthenticateAsync(authConfig, Apply, token);
        Apply(result.ticket);
        return result;

        void Apply(AuthTicket? ticket)
        {
            if (session == this.session) AuthTicket = ticket;
        }
    }

    public void SignOut()
    {
        authTask = null;
        AuthTicket = null;
        session++;
    }

    public async Task<AuthResult> RefreshingAuthAsync(CancellationToken token)
    {
        if (authTask is not { } running) return AuthResult.OfflineResult;
        if (!running.IsCompleted) await running;
        // Meanwhile another caller may have started a renewal, or the player may have signed out.
        if (authTask is { IsCompleted: true } && AuthTicket is { } ticket && ticket.IsNearExpiry(margin)) authTask = Refresh(ticket, token);
        return authTask is null ? AuthResult.OfflineResult : await authTask;
    }

    /// <summary>Renews the ticket. An expired one can't be renewed, so the player is signed in again.</summary>
    async Task<AuthResult> Refresh(AuthTicket ticket, CancellationToken token)
    {
        try
        {
            if (ticket.IsExpired())
            {
                var session = this.session;
                var result = await SignIn(token);
                // Keeps the expired ticket, since without one the renewal would never be retried.
                if (!result.IsSuccess && session == this.session) AuthTicket ??= ticket;
                return result;
            }

            var refreshed = await authenticator.RefreshTicketAsync(ticket.Ticket ?? "", token);
            if (refreshed.Ticket is null) return AuthResult.FailedResult;
            ticket.Refresh(refreshed.Ticket, refreshed.ExpiryTime.ToUnixTimeMilliseconds());
            return AuthResult.SuccessResult(ticket);
        }
        catch (Exception e)
        {
            Logger.WarnCh("comms", "refresh auth failed", e);
            return AuthResult.FailedResult;
        }
    }
}
