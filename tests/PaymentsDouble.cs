using Kestrine.Game.Alone;
using Kestrine.Game.Attribution;
using Kestrine.Model.Payments.Service;
using Kestrine.Online.Payments;
using Kestrine.Online.Rpc;
using Kestrine.Screens.Shell;
using Quillon.Serialisation;
using Vantor;
using RpcType = Kestrine.Model.Payments.Service.RpcType;

namespace Kestrine.Tests;

/// <summary>As long as it exists, games that begin sell for money, and a server accepts whatever was paid.</summary>
sealed class PaymentsDouble : LocalServices, IPaymentService, IDisposable
{
    readonly IDisposable configuration = MoneyConfiguration.Apply();

    readonly IAttributionSdk? attribution;

    /// <param name="attribution">An attribution service that is told of purchases, too.</param>
    public PaymentsDouble(IAttributionSdk? attribution = null)
    {
        this.attribution = attribution;
        GameStart.Services = this;
    }

    /// <summary>What the player is paying for.</summary>
    public string ProductId { get; set; } = "";
    public bool IsOnline => true;
    public StartPurchaseResultType AnswerToStart { get; set; } = StartPurchaseResultType.Ok;
    /// <summary>Whether it answers the commands that say what a payment will give.</summary>
    public bool AnswersCommands { get; set; } = true;
    public override bool AreAllPurchasesKnown => AnswersCommands;
    /// <summary>Purchases that were paid, but never given to the player.</summary>
    public List<PurchasedProductTO> Unclaimed { get; } = [];

    public void Dispose()
    {
        GameStart.Services = new LocalServices();
        configuration.Dispose();
    }

    public override void BindApp(DiVantorContainer app)
    {
        base.BindApp(app);
        if (attribution != null) app.Bind<IAttributionSdk>().FromInstance(attribution);
    }

    public override void BindSession(DiVantorContainer session)
    {
        base.BindSession(session);
        session.Bind<IPaymentService>().FromInstance(this);
    }

    public Routine? ExecuteCoroutine(IRpcCommand cmd) => Routine.Start(cmd.CoroutineExecution(command =>
    {
        command.CallStatus = new MockedNetworkCall();
        command.ReceivedResponseBody(Answer((RpcType)command.RpcTypeCode, command.GetRequestBody()!).ToBytes());
    }));

    ProtoItem Answer(RpcType type, ProtoItem request)
    {
        if (request is StartPurchaseReq { purchase: { } purchase }) ProductId = purchase.productId;
        return type switch
        {
            RpcType.StartPurchase => new StartPurchaseResp
            {
                result = AnswerToStart, purchaseProduct = new() { productId = ProductId, purchaseId = "opened" },
            },
            RpcType.ConsumePurchase => new ConsumePurchaseResp
            {
                consumedPurchaseResult = new()
                {
                    result = ConsumePurchaseResultType.Accepted, product = new() { productId = ProductId, purchaseId = "checked" },
                },
            },
            RpcType.GetUnclaimedPurchases => new GetUnclaimedPurchasesResp { Unclaimed = [.. Unclaimed] },
            _ => new UpdatePurchaseResp(),
        };
    }
}
