using System.Collections;
using Kestrine.Game.Alone;
using Kestrine.Game.Social;
using Kestrine.Online.Gateway;
using Kestrine.Online.Rpc;

namespace Kestrine.Game.Server;

/// <summary>
/// No server, but all the layers that lead to one: questions go their way, and this machine answers after a moment. The player is one of
/// their own.
/// </summary>
public sealed class MockedServices : AloneServices
{
    CommsBootstrap? comms;

    public override IEnumerator Connect(DiContainer app, string playerId)
    {
        EndSession();
        comms = CommsBootstrap.Create(app);
        comms.RegisterService(new ReadOnlyProfileGameService());
        comms.Services.Authenticator = new MockedAuthenticator(playerId);
        yield return comms.Services.Connect(new(EndPointConfig.Mock));
    }

    protected override void BindQuestions(DiVantorContainer session)
    {
        session.Bind<CommsBootstrap>().FromInstance(comms!);
        session.Bind<LocalRivals>();
        session.Bind<IReadOnlyGameService>().From<MockedQuestions>();
        session.Bind<IProfilePictures>().From<NoProfilePictures>();
    }

    public override void EndSession()
    {
        comms?.Close();
        comms = null;
    }

    sealed class MockedQuestions(CommsBootstrap comms, LocalRivals rivals, ICoroutineRunner coroutineRunner) : IReadOnlyGameService
    {
        public void Execute<TResp>(RpcType type, TesselItem request, Action<TResp> callback) where TResp : TesselItem =>
            comms.Services.GetService<ReadOnlyProfileGameService>()!.Execute(
                new RpcCmdPassThrough<TResp>(request, type, FlushMode.NextFrame, answer => callback(answer!))
                {
                    Mocked = () => (TResp)rivals.Answer(request), MockDelayCoroutine = coroutineRunner,
                });
    }

    /// <summary>Lets everybody in, for ever.</summary>
    sealed class MockedAuthenticator(string playerId) : IAuthenticator
    {
        public Task<AuthResult> AuthenticateAsync(IAuthConfig? authConfig, Action<AuthTicket> applyAuth, CancellationToken token) =>
            Task.FromResult(AuthResult.SuccessResult(new() { Clide = playerId, Ticket = playerId, ExpiryTime = long.MaxValue }));

        public Task<IAuthenticator.RefreshTicketResult> RefreshTicketAsync(string authTicket, CancellationToken token) =>
            Task.FromResult(new IAuthenticator.RefreshTicketResult(authTicket, DateTimeOffset.MaxValue));
    }
}
