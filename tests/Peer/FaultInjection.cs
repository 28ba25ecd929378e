/*
 * Turns lines of input into faults, and applies them to the calls that the gateway handles.
 * TryRead stores what a line asks for: mostly a number per fault, otherwise a field, an event or a
 * handler in More. The gateway calls MayRefuse before a service does its work, and Send once the
 * answer is a finished frame, so a refused call isn't done, while a lost one is. Take and
 * TakeNumber use a setting up; IsLeft and Standing just look at it. Connections are served on
 * several threads, so the numbers are changed atomically.
 */
using System.Collections.Concurrent;
using System.Globalization;

namespace Kestrine.Peer;

/// <summary>Makes the server misbehave when a line on its input asks for it. Most faults apply to a given number of answers.</summary>
public sealed class FaultInjection
{
    /// <summary>
    /// Words for which TryRead has no case, such as "person" or "store", work only while a handler
    /// in More takes them.
    /// </summary>
    public const string Help = """
        Lines on its input:
        delay MS          each answer takes so long; 0 ends it
        lose N            the next N calls are done, but not answered
        drop N            the same, and the connection ends instead
        repeat N          the next N answers come twice
        reorder           the next answer comes after the one that follows it
        half              half of the next answer comes, then silence
        refuse CODE       the next command of a player is refused with this error
        status N          the gateway answers the next call with this status
        garble N          the next N answers are rubbish
        login STATUS      every login is answered with this status; 0 ends it
        tickets SECONDS   how long tickets last from now on
        redirect HOST N   the next call is sent on to another gateway
        newer VERSION     from now on it knows a newer version of the game
        maintenance on    until it is off
        rubbish N         N bytes of rubbish for everybody
        send HEX          these bytes for everybody
        hang-up           ends all connections
        recovery-code CODE CLIDE   gets the account's credential, once
        person NAME       somebody else, for the lines that follow; each takes names or ids
        add A B           A asks B to be friends, or accepts
        remove A B        A ends it, declines, or takes it back
        nudge A B SONG N  A has N points in that song, and tells B. A song has its difficulty: glass_tides-hard
        join A B SONG N   A comes into the showdown where B is, and has N points there
        gift N            N presents of gems wait for whoever begins a session next
        cut N             of the next N files only half arrives
        damage N          the next N files arrive with a wrong byte
        slow N            files come with N KB a second; 0 ends it
        missing N         the next N files can't be found
        hold STEP         a payment stops there until "hold off": promising, opening, opened, checking, checked,
                          giving, given; or before they count, the end of a song: playing, and a
                          cheat: cheating
        reject-payments N the next N receipts are refused; the same ones are accepted later
        block-payments N  the next N purchases may not begin
        analytics HOW     whoever collects events is well, busy or silent, or refuses
        music-fail WORD   the music service fails once, at the next address with that word
        music-delete      the player deletes the game's playlist there
        store HOW         a phone's store sells, cancels, waits (for somebody to pay), forgets (to tell the game) or is silent;
                          what waits pays or declines
        music             prints what the player has there
        """;

    /// <summary>
    /// What a number means depends on the fault: a count for "lose", a status for "status", a port
    /// for "redirect", and 1 or 0 for "maintenance". A missing entry counts as 0.
    /// </summary>
    readonly ConcurrentDictionary<string, int> left = [];
    int delay;

    /// <summary>The speed of file downloads in KB per second. 0 for no limit.</summary>
    public int FileSpeed { get; private set; }

    /// <summary>
    /// "hold off" sets it, which releases all threads that wait in HoldAt at once. It stays set
    /// until the next hold.
    /// </summary>
    readonly ManualResetEventSlim goingOn = new();
    volatile string holdAt = "";

    /// <summary>Sends a line to the test that controls the server.</summary>
    public Action<string> Say { get; set; } = static _ => { };

    string redirectHost = "";
    VersionInfoTO? newerVersion;
    /// <summary>
    /// The answer that "reorder" keeps back until SendNow has sent another one. Pings and halved
    /// answers don't go through SendNow, so they don't release it.
    /// </summary>
    byte[]? held;

    /// <summary>Handlers for further kinds of input lines, by the line's first word. Services add them.</summary>
    public Dictionary<string, Action<string[]>> More { get; } = [];

    public event Action<byte[]>? SendToAll;
    public event Action? HangUp;

    /// <summary>
    /// Returns false if nobody understands the line, which includes an empty one. A known word with
    /// the wrong number of words, such as "hold" alone, isn't accepted by its case, but may still
    /// reach a handler in More.
    /// </summary>
    public bool TryRead(string line)
    {
        var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The last word if it is a number, otherwise 1: "lose 3" gives 3, and plain "reorder"
        // gives 1.
        var number = words.Length > 1 && int.TryParse(words[^1], CultureInfo.InvariantCulture, out var given) ? given : 1;
        switch (words.FirstOrDefault())
        {
            case "delay": delay = number; return true;
            case "slow": FileSpeed = number; return true;
            // A new number replaces the old one instead of adding to it: "lose 3" and then "lose
            // 1" lose one answer. 0 ends the fault.
            case "lose" or "drop" or "repeat" or "reorder" or "half" or "refuse" or "status" or "cut" or "damage" or "missing"
                or "garble" or "login" or "tickets" or "gift":
                left[words[0]] = number;
                return true;
            case "hold" when words.Length == 2:
                holdAt = words[1];
                // Naming another step doesn't release threads that already wait at the previous
                // one. They go on after "hold off".
                if (holdAt == "off") goingOn.Set();
                else goingOn.Reset();
                return true;
            // The host is assigned before the port. MayRefuse looks for the port first, so it
            // can't find a new port with the previous host.
            case "redirect" when words.Length == 3:
                (redirectHost, left["redirect"]) = (words[1], number);
                return true;
            case "newer" when words.Length == 2:
                newerVersion = new() { latestVersion = words[1] };
                return true;
            // Any last word other than "on" ends it. The number is a switch that MayRefuse reads
            // without reducing it.
            case "maintenance":
                left["maintenance"] = words[^1] == "on" ? 1 : 0;
                return true;
            case "rubbish":
                var rubbish = new byte[number];
                // The length is also the seed, so that the same line sends the same bytes again
                // and a failure can be repeated.
                new Random(number).NextBytes(rubbish);
                SendToAll?.Invoke(rubbish);
                return true;
            case "send" when words.Length == 2:
                // "send 0AFF" sends two bytes. Text that isn't hexadecimal throws a
                // FormatException to the caller.
                SendToAll?.Invoke(Convert.FromHexString(words[1]));
                return true;
            case "hang-up":
                HangUp?.Invoke();
                return true;
            // Comes after the other cases, so a handler can't take over a line that one of them
            // accepts. It gets all words, its own name first.
            case { } word when More.TryGetValue(word, out var act):
                act(words);
                return true;
            default: return false;
        }
    }

    public bool IsLeft(string fault) => left.GetValueOrDefault(fault) > 0;

    /// <summary>Returns whether the current answer gets this fault, and reduces the number of answers that will still get it.</summary>
    public bool Take(string fault)
    {
        // TryUpdate fails if another thread has changed the count since it was read, and the loop
        // then reads it again. With "lose 1" and two answers at the same time, just one of them is
        // lost.
        while (left.TryGetValue(fault, out var count) && count > 0)
            if (left.TryUpdate(fault, count - 1, count)) return true;
        return false;
    }

    /// <summary>Blocks at this step if a test has asked for it, so that the test can end the game or the server here.</summary>
    public void HoldAt(string step)
    {
        if (holdAt != step) return;
        // Must come before the wait: the test learns from it that the step is reached, and may
        // then send "hold off".
        Say("held");
        goingOn.Wait();
    }

    /// <summary>Returns the number that a test has set for this fault, and resets it to 0.</summary>
    public int TakeNumber(string fault) => left.TryRemove(fault, out var number) ? number : 0;

    /// <summary>Returns the number that a test has set for this fault, without resetting it. 0 if none was set.</summary>
    public int Standing(string fault) => left.GetValueOrDefault(fault);

    /// <summary>
    /// Called before the service. Maintenance goes before a status, and a status before a redirect;
    /// what comes later stays stored for another call. The gateway turns the exception into the
    /// reply's status and sends this same header, so the fields set here reach the client even with
    /// a refusal.
    /// </summary>
    public void MayRefuse(ServerClientMessageHeader reply)
    {
        reply.newversion = newerVersion;
        if (left.GetValueOrDefault("maintenance") > 0) throw new GatewayRefusal(GatewayStatus.GW_UNDER_MAINTENANCE);
        if (TakeNumber("status") is not 0 and var status) throw new GatewayRefusal((GatewayStatus)status);
        // Goes on only with a port other than 0. After "redirect localhost 7001", port is 7001 for
        // one call, and the next call finds 0 and returns.
        if (TakeNumber("redirect") is not (not 0 and var port)) return;
        (reply.redirectHost, reply.redirectPort) = (redirectHost, port);
        throw new GatewayRefusal(GatewayStatus.GW_REDIRECT);
    }

    /// <summary>
    /// An answer gets at most one fault of this chain, and the others keep their counts: with "lose
    /// 1" and "drop 1", the first answer is lost and the second ends the connection. Pings come
    /// first, so that they neither suffer nor use up a fault.
    /// </summary>
    public void Send(Connection connection, byte[] frame, bool isPing)
    {
        if (isPing) connection.SendRaw(frame);
        else if (Take("lose")) return;
        else if (Take("drop")) connection.Dispose();
        else if (Take("half")) connection.SendRaw(frame.AsSpan(0, frame.Length / 2));
        else if (Take("reorder")) held = frame;
        else if (delay > 0)
            // Answers keep their order, since all wait equally long.
            _ = Task.Delay(delay).ContinueWith(_ => SendNow(connection, frame), TaskScheduler.Default);
        else SendNow(connection, frame);
    }

    void SendNow(Connection connection, byte[] frame)
    {
        connection.SendRaw(frame);
        if (Take("repeat")) connection.SendRaw(frame);
        // The answer kept by "reorder" follows the one just sent. The exchange empties the field
        // in the same step, so that two threads can't both send it.
        if (Interlocked.Exchange(ref held, null) is { } late) connection.SendRaw(late);
    }
}
