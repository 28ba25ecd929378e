/*
 * Collects the traffic figures of a gateway client and prints them as text. The connection loop
 * raises the public fields directly and passes the round trip of each answered call to Record,
 * unless the call was cancelled. A QLNetwork keeps one instance across its reconnects, so the
 * figures add up over them.
 */
using System.Text;

namespace Kestrine.Online.Gateway;

/// <summary>Statistics of a gateway client.</summary>
public sealed class NetworkStats
{
    public int ConnectionSuccess;
    public int ConnectionAttempts;
    /// <summary>
    /// Rises whenever the loop finds its connection ended, even after a redirect.
    /// </summary>
    public int ConnectionFailures;
    /// <summary>How often the client has stopped after an error, without reconnecting.</summary>
    public int ConnectionFatalFailures;
    public int SendTimeouts;
    public int Sends;
    /// <summary>
    /// Calls put back into the queue for a new connection. Sends counts them again when they go
    /// out.
    /// </summary>
    public int Resends;
    public long SentBytes;
    /// <summary>
    /// Counts message bodies as they arrive, before decompression.
    /// </summary>
    public long ReceivedBytes;
    public long MaxSend;
    public long MaxReceived;
    public readonly Histogram rttHistogram = new();

    public void CollateTo(StringBuilder text)
    {
        text.Append($"\nConnection Success:\t{ConnectionSuccess}\nConnection Failures:\t{ConnectionFailures}");
        text.Append($"\nConnection Fatals:\t{ConnectionFatalFailures}\nSends:\t{Sends}\nSend Timeouts:\t{SendTimeouts}");
        text.Append($"\nResends:\t{Resends}\nSend Bytes:\t{SentBytes}\nReceived Bytes:\t{ReceivedBytes}");
        text.Append($"\nMax Send:\t{MaxSend}\nMax Receive:\t{MaxReceived}\nRTT Histogram:\n");

        var buckets = rttHistogram.Buckets;
        for (var i = 0; i < buckets.Length; i++)
        {
            // Bucket 6 prints as "64-128": its own limit, then that of the next bucket.
            var from = i == 0 ? "0" : buckets[i].upperRangeString();
            var to = i < buckets.Length - 2 ? buckets[i + 1].upperRangeString() : "";
            text.Append(from).Append('-').Append(to).Append('\t');
        }
        text.Append('\n');

        foreach (var bucket in buckets)
            text.Append(bucket.count).Append('\t');
        text.Append("\n\n");
    }
}

/// <summary>Counts round trips by their duration. The upper limit of each bucket is twice that of the one before.</summary>
public sealed class Histogram
{
    public readonly Bucket[] Buckets = new Bucket[16];

    public Histogram()
    {
        for (var i = 0; i < Buckets.Length; i++)
            Buckets[i].upperRange = i < Buckets.Length - 1 ? 1 << i : int.MaxValue;
    }

    public void Record(TimeSpan time)
    {
        var milliseconds = (long)time.TotalMilliseconds;
        // The cast cuts 0.9 ms to 0, which isn't counted. A negative time would turn into a huge
        // ulong and land in the last bucket.
        if (milliseconds <= 0) return;
        // 100 ms gives Log2 = 6, the bucket for 64 to 127 ms; from 32768 ms on, all share the last
        // one.
        Buckets[Math.Min(BitOperations.Log2((ulong)milliseconds), Buckets.Length - 1)].count++;
    }

    public struct Bucket
    {
        public int upperRange;
        public int count;

        /// <summary>
        /// Whole division, so 1024 becomes "1k" and 16384 "16k".
        /// </summary>
        public readonly string upperRangeString() => upperRange <= 1000 ? $"{upperRange}" : $"{upperRange / 1000}k";
    }
}
