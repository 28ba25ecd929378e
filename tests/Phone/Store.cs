using System.Globalization;
using Kestrine.Online.Bridge;

namespace Kestrine.Phone;

/// <summary>
/// Simulates the library of a phone's store, with the class and method names that the game calls. The purchases are kept by the test
/// server.
/// </summary>
sealed class Store
{
    const string Package = "vav.odozizedozez.sharedpayments.";

    readonly HttpClient web;
    /// <summary>
    /// The listener to which purchases are reported in the current session. Null while the game isn't connected to the store.
    /// </summary>
    IPlatformObject? billing;
    int seen;

    Store(int webPort) => web = new() { BaseAddress = new($"http://127.0.0.1:{webPort}/store/"), Timeout = Timeout.InfiniteTimeSpan };

    public static void Offer(int webPort)
    {
        Store store = new(webPort);
        PlatformBridge.Add(Package + "BillingManager", new PlatformListener((_, given) =>
        {
            store.billing = (IPlatformObject)given[0]!;
            return new PlatformListener(store.Manage);
        }));
        foreach (var command in new[] { "GetSkuDetailsCommand", "GetPurchasesCommand", "ConsumePurchaseCommand", "StartPurchaseCommand" })
            PlatformBridge.Add(Package + command, new PlatformListener((made, given) => new PlatformListener((method, arguments) =>
            {
                _ = store.Do(method, arguments, (IPlatformObject)given[1]!);
                return null;
            })));
        _ = store.Watch();
    }

    object? Manage(string method, object?[] arguments)
    {
        var to = billing;
        if (method == "connect") Task.Run(() => to?.Call("setupFinished", 0, ""));
        else billing = null;
        return null;
    }

    async Task Do(string method, object?[] arguments, IPlatformObject listener)
    {
        await Task.Yield();
        switch (method)
        {
            case "querySkuDetailsAsync":
                await Answer("skus?" + Uri.EscapeDataString((string)arguments[1]!), "skuDetailsResponse", "skuDetailsError");
                break;
            case "queryInAppPurchases": await Answer("purchases", "queryPurchasesResult", "queryPurchasesError"); break;
            case "consumeInAppPurchase":
                await Answer("consume?" + Uri.EscapeDataString((string)arguments[0]!), "consumeSuccess", "consumeError");
                break;
            case "startInAppPurchase":
                listener.Call("startInAppPurchaseSuccess");
                // The first line is the result code, and the second one lists the player's purchases.
                var answer = (await Ask("buy?" + Uri.EscapeDataString((string)arguments[0]!)) ?? "2\n[]").Split('\n', 2);
                billing?.Call("purchasesUpdated", int.Parse(answer[0], CultureInfo.InvariantCulture), "", answer[1]);
                break;
        }

        async Task Answer(string path, string success, string failure)
        {
            if (await Ask(path) is { } text) listener.Call(success, text);
            else listener.Call(failure, 2, "The store can't be reached");
        }
    }

    /// <summary>Returns the test server's answer, or null if the server can't be reached.</summary>
    async Task<string?> Ask(string path)
    {
        try { return await web.GetStringAsync(path); }
        catch (HttpRequestException) { return null; }
    }

    /// <summary>Checks every second for purchases that were made outside the game, and reports them to the game.</summary>
    async Task Watch()
    {
        while (true)
        {
            await Task.Delay(1000);
            if (!int.TryParse(await Ask("news"), CultureInfo.InvariantCulture, out var news) || news == seen) continue;
            if (seen != 0 && await Ask("purchases") is { } purchases) billing?.Call("purchasesUpdated", 0, "", purchases);
            seen = news;
        }
    }
}
