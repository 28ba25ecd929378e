/*
 * Computes equaliser levels from the time alone and hands them to the listeners whenever Play is
 * called; nothing else here moves the bars.
 */
using Kestrine.Game.Sound;

namespace Gallery.Play;

/// <summary>Imitates the levels of a drum and some instruments, at 120 beats per minute.</summary>
sealed class MadeUpMusic : IMusicEQController
{
    /// <summary>
    /// The arrays are made once per entry and refilled by each Play, so a listener that wants to
    /// keep levels has to copy them.
    /// </summary>
    readonly List<(float[] Levels, EQBarData[] Bars, IMusicEQChangeListener Listener)> listeners = [];

    public void AddListener(int numBars, IMusicEQChangeListener listener) =>
        listeners.Add((new float[numBars], [.. Enumerable.Range(0, numBars).Select(_ => new EQBarData())], listener));

    public void RemoveListener(int numBars, IMusicEQChangeListener listener) => listeners.RemoveAll(entry => entry.Listener == listener);
    public void GenerateFakeData() { }
    public void SetEQShouldBeActive(bool shouldBeActive) { }

    public void Play(double time)
    {
        var beat = time * 2;
        // Falls from 1 on the beat to about 0.05 just before the next.
        var drum = MathF.Exp(-3 * (float)(beat - Math.Floor(beat)));
        foreach (var (levels, bars, listener) in listeners)
        {
            for (var i = 0; i < levels.Length; i++)
            {
                var pitch = i / (float)levels.Length;
                var melody = 0.5f + 0.5f * MathF.Sin((float)time * (5 + 9 * pitch) + i * 1.7f);
                // Low bars follow drum and melody, the highest almost only the melody. In the
                // first bar the sum can reach 1.55, hence the limit.
                bars[i].Value = levels[i] = Math.Clamp((1 - pitch) * drum * 0.8f + melody * (0.75f - 0.4f * pitch), 0, 1);
            }
            listener.MusicEQChanged(bars, levels);
        }
    }
}
