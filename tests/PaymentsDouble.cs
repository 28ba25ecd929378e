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

/// <summary>
/// Simulates a store and a server that accepts every payment. In games that start before this object is disposed, offers cost money.
/// </summary>
sealed class PaymentsDouble : LocalServices, IPaymentService, IDisposable
{
    readonly IDisposable configuration = MoneyConfiguration.Apply();

    readonly IAttributionSdk? attribution;

    /// <param name="attribution">The attribution service to which the game also reports purchases.</param>
    public PaymentsDouble(IAttributionSdk? attribution = null)
    {
        this.attribution = attribution;
        GameStart.Services = this;
    }

    /// <summary>The id of the product that the player is paying for.</summary>
    public string ProductId { get; set; } = "";
    public bool IsOnline => true;
    public StartPurchaseResultType AnswerToStart { get; set; } = StartPurchaseResultType.Ok;
    /// <summary>
    /// Whether the simulated server answers the commands that announce what a payment will give. While it doesn't, no payment can start.
    /// </summary>
    public bool AnswersCommands { get; set; } = true;
    public override bool AreAllPurchasesKnown => AnswersCommands;
    /// <summary>Purchases that were paid for, but that the player hasn't received.</summary>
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
