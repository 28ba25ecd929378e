using Kestrine.Online.Rpc;

namespace Kestrine.Online.Tests.Rpc;

public sealed class AuthenticationTests : IAuthenticator
{
    int signIns;
    Task? away;

    /// <summary>
    /// Signs the player in. Only the second attempt fails, as if the service were offline. All tickets have expired already.
    /// </summary>
    async Task<AuthResult> IAuthenticator.AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket?> applyAuth, CancellationToken token)
    {
        if (away != null) await away;
        return ++signIns == 2 ? AuthResult.OfflineResult : AuthResult.SuccessResult(new() { Ticket = $"{signIns}" });
    }

    Task<IAuthenticator.RefreshTicketResult> IAuthenticator.RefreshTicketAsync(string authTicket, CancellationToken token) =>
        throw new InvalidOperationException("A ticket that has run out renews nothing");

    [Fact]
    public async Task An_expired_ticket_is_renewed_even_if_the_first_attempt_failed()
    {
        var token = TestContext.Current.CancellationToken;
        Authentication authentication = new(this, TimeSpan.Zero);
        await authentication.AuthenticateAsync(null, token);
        Assert.Equal(AuthResult.Code.Offline, (await authentication.RefreshingAuthAsync(token)).code);
        Assert.True((await authentication.RefreshingAuthAsync(token)).IsSuccess);
        Assert.Equal("3", authentication.AuthTicket!.Ticket);
    }

    [Fact]
    public async Task A_sign_in_that_is_answered_after_a_sign_out_gives_no_ticket()
    {
        TaskCompletionSource back = new();
        away = back.Task;
        Authentication authentication = new(this, TimeSpan.Zero);
        var late = authentication.AuthenticateAsync(null, TestContext.Current.CancellationToken);
        authentication.SignOut();
        back.SetResult();
        Assert.True((await late).IsSuccess);
        Assert.Null(authentication.AuthTicket);
    }
}
