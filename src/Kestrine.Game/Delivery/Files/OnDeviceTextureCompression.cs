/*
 * Turns a texture into a compressed copy, using either fast or fine compression. The overloads
 * meet in one method, where a developer setting may override the caller's choice or switch
 * compression off, and a size check may refuse the texture. Only then is the copy made and
 * compressed, and its timings are reported if a feature flag asks for them.
 */
using System.Diagnostics;
using System.Globalization;
using Quillon.Base.Logging.Remote;

namespace Kestrine.Game.Delivery.Files;

/// <summary>Compresses textures on this device, to save its memory.</summary>
public sealed class OnDeviceTextureCompression(FeatureFlags featureFlags, DeviceSettings deviceSettings)
{
    const string Channel = "OnDeviceTextureCompression";
    /// <summary>Side in pixels of the square blocks in which textures are compressed.</summary>
    const int BlockSize = 4;

    public enum CompressOption { NormalQuality, HighQuality }

    public Texture? Compress(Texture? input, bool highQuality, string nameForDebugLogging) =>
        Compress(input, highQuality ? CompressOption.HighQuality : CompressOption.NormalQuality, nameForDebugLogging);

    /// <summary>Returns a compressed copy, or the texture itself if it can't or mustn't be compressed.</summary>
    public Texture? Compress(Texture? input, CompressOption compressOption, string nameForDebugLogging)
    {
        if (!input) return null;
        // A value without a case here leaves the caller's option in force.
        switch (deviceSettings.Developer.Debug_OnDeviceTextureCompressionForce.Value)
        {
            case ForceCompressOption.ForceNoCompression: return input;
            case ForceCompressOption.ForceNormalQualityCompression: compressOption = CompressOption.NormalQuality; break;
            case ForceCompressOption.ForceHighQualityCompression: compressOption = CompressOption.HighQuality; break;
        }
        // With 1024 x 1022, the width passes, but 1022 % 4 is 2, so the height is logged and the
        // input is returned. An unsuitable width ends the check before the height is looked at.
        if (!Fits("width", input.Width) || !Fits("height", input.Height)) return input;
        var start = Stopwatch.GetTimestamp();
        // The input is neither changed nor destroyed. Callers that want to destroy it must first
        // compare the references, since the early returns hand back the input itself.
        var copy = input.Copy();
        var copied = Stopwatch.GetElapsedTime(start);
        copy.Compress(compressOption == CompressOption.HighQuality ? TextureCompression.Fine : TextureCompression.Fast);
        // Both times run from the same start, so the total includes the copying.
        if (featureFlags.TextureCompressionSendTimingsToLogstash)
            Report(input, nameForDebugLogging, compressOption, copied, Stopwatch.GetElapsedTime(start));
        return copy;

        bool Fits(string side, int length)
        {
            if (length % BlockSize == 0) return true;
            Logger.WarnCh(
                Channel, "Cannot compress:", nameForDebugLogging, $"because it's {side} isn't a multiple of {BlockSize}:", length);
            return false;
        }
    }

    static void Report(Texture input, string name, CompressOption option, TimeSpan copied, TimeSpan total) =>
        LogstashLogger.Instance?.SendWithStandardFields(
            string.Create(CultureInfo.InvariantCulture, $"Took: {total.TotalSeconds} seconds / {total.TotalMilliseconds} ms"),
            new()
            {
                ["name"] = name, ["timeTakenToCopy"] = copied.TotalSeconds, ["totalTimeTakenSec"] = total.TotalSeconds,
                ["totalTimeTakenMs"] = total.TotalMilliseconds, ["width"] = input.Width, ["height"] = input.Height,
                ["mipmapCount"] = input.MipmapCount, ["format"] = "RGBA8", ["compressionOption"] = option,
            }, ErrorCodes.OnDeviceTextureCompression);
}
