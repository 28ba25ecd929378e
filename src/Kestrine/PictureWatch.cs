using System.Collections;
using System.Diagnostics;
using Vantor;
using Vantor.Graphics;

namespace Kestrine;

/// <summary>Ends the game once a frame shows more than one colour, or after a minute without.</summary>
sealed class PictureWatch
{
    static readonly TimeSpan Patience = TimeSpan.FromMinutes(1);

    public bool HasSeenPicture { get; private set; }

    public void Start() => Routine.Start(Watch());

    IEnumerator Watch()
    {
        for (var start = Stopwatch.GetTimestamp(); !HasSeenPicture && Stopwatch.GetElapsedTime(start) < Patience;)
        {
            yield return WaitForDrawing.Instance;
            var picture = Drawing.CaptureScreen();
            var pixels = System.Runtime.InteropServices.MemoryMarshal.Cast<byte, uint>(picture.ReadPixels());
            HasSeenPicture = pixels.ContainsAnyExcept(pixels[0]);
            picture.Destroy();
            yield return null;
        }
        Console.WriteLine(HasSeenPicture ? $"The first picture came {Time.Precise:0.00} s after the window." : "No picture came.");
        Engine.Quit();
    }
}
