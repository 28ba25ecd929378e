using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine.Peer;

/// <summary>Signed tickets: the player's id, the time of expiry and a proof that both come from here. They outlive the process.</summary>
public sealed class Tickets(string keyPath, FaultInjection tricks)
{
    readonly byte[] key = SafeFile.Read(keyPath, bytes => bytes.Length == 32 ? bytes : null) ?? CreateKey(keyPath);

    public (string Ticket, long ExpiryMs) Issue(string player)
    {
        var lifetime = tricks.Standing("tickets") is > 0 and var seconds ? TimeSpan.FromSeconds(seconds) : TimeSpan.FromHours(1);
        var expiry = DateTimeOffset.UtcNow.Add(lifetime).ToUnixTimeMilliseconds();
        var claim = $"{Convert.ToHexString(Encoding.UTF8.GetBytes(player))}.{expiry}";
        return ($"{claim}.{Sign(claim)}", expiry);
    }

    /// <summary>Whose it is; null for one that has expired or was made up.</summary>
    public string? FindPlayer(string ticket)
    {
        var parts = ticket.Split('.');
        if (parts.Length != 3) return null;
        var proof = Encoding.ASCII.GetBytes(Sign($"{parts[0]}.{parts[1]}"));
        if (!CryptographicOperations.FixedTimeEquals(proof, Encoding.ASCII.GetBytes(parts[2]))) return null;
        return long.Parse(parts[1], CultureInfo.InvariantCulture) > DateTimeOffset.UtcNow.ToUnixTimeMilliseconds()
            ? Encoding.UTF8.GetString(Convert.FromHexString(parts[0])) : null;
    }

    public static bool IsOlder(string ticket, string other) => ExpiryOf(ticket) < ExpiryOf(other);

    static long ExpiryOf(string ticket) => long.Parse(ticket.Split('.')[1], CultureInfo.InvariantCulture);

    string Sign(string claim) => Convert.ToHexString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(claim)));

    static byte[] CreateKey(string path)
    {
        var created = RandomNumberGenerator.GetBytes(32);
        SafeFile.Write(path, created);
        return created;
    }
}
