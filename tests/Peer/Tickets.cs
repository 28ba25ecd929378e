using System.Globalization;
using System.Security.Cryptography;
using System.Text;
using Vantor;

namespace Kestrine.Peer;

/// <summary>
/// Issues and checks signed tickets. They contain the player's id and the time of expiry, and stay valid when the server restarts.
/// </summary>
public sealed class Tickets(string keyPath, FaultInjection faults)
{
    readonly byte[] key = SafeFile.Read(keyPath, bytes => bytes.Length == 32 ? bytes : null) ?? CreateKey(keyPath);

    public (string Ticket, long ExpiryMs) Issue(string player)
    {
        var lifetime = faults.Standing("tickets") is > 0 and var seconds ? TimeSpan.FromSeconds(seconds) : TimeSpan.FromHours(1);
        var expiry = DateTimeOffset.UtcNow.Add(lifetime).ToUnixTimeMilliseconds();
        var claim = $"{Convert.ToHexString(Encoding.UTF8.GetBytes(player))}.{expiry}";
        return ($"{claim}.{Sign(claim)}", expiry);
    }

    /// <summary>Returns the ticket's player, or null if it has expired or is forged.</summary>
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
