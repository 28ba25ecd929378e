using System.Globalization;

namespace Kestrine.Online.Analytics;

/// <summary>The distribution of recorded values: minimum, maximum, average, and a count for each bucket.</summary>
public sealed class AnalyticRecordingBucket
{
    readonly string num_samples, min, max, average, bucket_prefix;
    readonly int[] bucketSizes, recordedBuckets;

    /// <param name="bucketSizes">Upper bounds, ascending. Values above the last one have a bucket of their own.</param>
    /// <param name="groupId">Prefix of the reported parameters' names.</param>
    public AnalyticRecordingBucket(int[] bucketSizes, string groupId, string name)
    {
        this.bucketSizes = bucketSizes;
        recordedBuckets = new int[bucketSizes.Length + 1];
        num_samples = $"{groupId}num_samples_{name}";
        min = $"{groupId}min_{name}";
        max = $"{groupId}max_{name}";
        average = $"{groupId}average_{name}";
        bucket_prefix = $"{groupId}bucket_{name}_";
    }

    public float Min { get; private set; } = float.MaxValue;
    public float Max { get; private set; }
    public float Sum { get; private set; }
    public int NumSamplesRecorded { get; private set; }
    public IReadOnlyList<int> RecordedBuckets => recordedBuckets;

    public void Record(float value)
    {
        Min = Math.Min(Min, value);
        Max = Math.Max(Max, value);
        Sum += value;
        var bucket = 0;
        while (bucket < bucketSizes.Length && value > bucketSizes[bucket]) bucket++;
        recordedBuckets[bucket]++;
        NumSamplesRecorded++;
    }

    public void Reset()
    {
        Min = float.MaxValue;
        Max = 0;
        Sum = 0;
        NumSamplesRecorded = 0;
        Array.Clear(recordedBuckets);
    }

    /// <summary>NaN before the first value.</summary>
    public float GetCurrentAverage() => Sum / NumSamplesRecorded;

    public int GetCountForBucketIndex(int index) => index >= 0 && index < recordedBuckets.Length ? recordedBuckets[index] : 0;

    public void AddAnalyticParameters(AnalyticsEventDynamicTO report)
    {
        report.Add(num_samples, NumSamplesRecorded);
        if (NumSamplesRecorded == 0) return;
        report.Add(min, MathF.Round(Min, 2)).Add(max, MathF.Round(Max, 2)).Add(average, MathF.Round(GetCurrentAverage(), 2));
        var from = 0;
        for (var i = 0; i < bucketSizes.Length; from = bucketSizes[i++])
            report.Add(string.Create(CultureInfo.InvariantCulture, $"{bucket_prefix}{from:00}_{bucketSizes[i]}"), GetShare(i));
        report.Add(string.Create(CultureInfo.InvariantCulture, $"{bucket_prefix}{from:00}_plus"), GetShare(bucketSizes.Length));
    }

    float GetShare(int index) => MathF.Round((float)recordedBuckets[index] / NumSamplesRecorded, 4);
}
