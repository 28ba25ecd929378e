using System.Net;
using System.Text.Json;

namespace Kestrine.Peer;

/// <summary>
/// Simulates the store on a player's phone, without real money. It isn't a part of the game's server, but only runs in the same process.
/// </summary>
public sealed class StoreService : IPeerService
{
    sealed record Sold(string Sku, string Order, long Time, bool IsPaid);

    readonly string file;
    readonly Lock busy = new();
    readonly List<HttpListenerContext> unanswered = [];
    List<Sold> sold;
    string mood = "sells";
    /// <summary>
    /// Rises when an unpaid purchase is paid or declined, so that the phone notices it. The first value is 1, since the phone's own copy is
    /// 0 until it has asked for the first time.
    /// </summary>
    int news = 1;

    public StoreService(PeerHost host)
    {
        file = Path.Combine(host.DataFolder, "store.json");
        sold = File.Exists(file) ? JsonSerializer.Deserialize<List<Sold>>(File.ReadAllText(file))! : [];
        host.Web.Add("store/", Answer);
        host.FaultInjection.More["store"] = words => Tell(words[1]);
    }

    public string Name => "store";
    /// <summary>Unused, since this service gets its requests by HTTP.</summary>
    public byte[] Answer(Call call) => [];

    void Tell(string word)
    {
        lock (busy)
            switch (word)
            {
                case "sells" or "cancels" or "waits" or "forgets" or "silent": mood = word; break;
                case "pays": Change(() => sold = sold.ConvertAll(static one => one with { IsPaid = true })); break;
                case "declines": Change(() => sold.RemoveAll(static one => !one.IsPaid)); break;
                default: throw new ArgumentException("It sells, cancels, waits, forgets or is silent; then somebody pays, or declines");
            }
    }

    void Change(Action change)
    {
        change();
        Save();
        news++;
    }

    void Save() => File.WriteAllText(file, JsonSerializer.Serialize(sold));

    void Answer(HttpListenerContext context, string path)
    {
        var asked = Uri.UnescapeDataString(context.Request.Url!.Query.TrimStart('?'));
        string answer;
        lock (busy)
        {
            if (mood == "silent" && path != "news")
            {
                // The request stays open. If it were closed, the phone would get an error.
                unanswered.Add(context);
                return;
            }
            answer = Answer(path, asked);
        }
        if (path != "news") Console.Error.WriteLine($"store {path} {asked}: {answer.Length} characters");
        context.Response.OutputStream.Write(System.Text.Encoding.UTF8.GetBytes(answer));
        context.Response.Close();
    }

    string Answer(string path, string asked)
    {
        switch (path)
        {
            case "news": return news.ToString(System.Globalization.CultureInfo.InvariantCulture);
            case "skus":
                return JsonSerializer.Serialize(asked.Split('\n').Select(static id => (Id: id,
                    Cents: Config.GameConfig.IAPSkus.First(sku => sku.PlayStoreSkuId == id).usdReportingCents)).Select(static sku => new
                    {
                        sku = sku.Id, type = "inapp", title = sku.Id, price = $"${sku.Cents / 100}.{sku.Cents % 100:00}",
                        priceAmountMicros = sku.Cents * 10_000L, priceCurrencyCode = "USD",
                    }));
            case "purchases": return Describe();
            case "consume":
                sold.RemoveAll(one => one.Order == asked);
                Save();
                return asked;
            case "buy" when mood == "cancels": return "1\n[]";
            // The player owns this product already, and must consume it first.
            case "buy" when sold.Exists(one => one.Sku == asked): return "7\n[]";
            case "buy":
                sold.Add(new(
                    asked, "GPA." + Guid.NewGuid().ToString("N")[..12], DateTimeOffset.UtcNow.ToUnixTimeMilliseconds(), mood != "waits"));
                Save();
                // With "forgets", the player has paid, but the game is told that the store couldn't be reached.
                return mood == "forgets" ? "2\n[]" : "0\n" + Describe();
            default: return "";
        }
    }

    string Describe() => JsonSerializer.Serialize(sold.Select(static one => new
    {
        skus = new[] { one.Sku },
        quantity = 1,
        orderId = one.Order,
        purchaseTime = one.Time,
        purchaseToken = one.Order,
        signature = "signed",
        purchaseState = one.IsPaid ? 1 : 2,
    }));
}
