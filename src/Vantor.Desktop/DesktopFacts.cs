using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using SDL;
using Vantor.Desktop.Graphics;
using static SDL.SDL3;

namespace Vantor.Desktop;

sealed unsafe class DesktopFacts(OpenGLDevice device) : IDeviceFacts
{
    public string Model => $"{SDL_GetPlatform()} {RuntimeInformation.OSArchitecture}";
    public string OperatingSystem => RuntimeInformation.OSDescription;
    public string GraphicsName => device.Name;
    public bool DrawsByProcessor => device.IsSoftware;
    public int MemoryMegabytes => SDL_GetSystemRAM();
    /// <summary>Always 0, which means unknown, since OpenGL doesn't report it.</summary>
    public int GraphicsMemoryMegabytes => 0;
    public string Locale { get; } = ReadLocale();

    static string ReadLocale()
    {
        int count;
        var locales = SDL_GetPreferredLocales(&count);
        if (locales == null || count == 0) return "";
        var language = Marshal.PtrToStringUTF8((nint)locales[0]->language) ?? "";
        var country = Marshal.PtrToStringUTF8((nint)locales[0]->country);
        SDL_free((nint)locales);
        return string.IsNullOrEmpty(country) ? language : $"{language}-{country}";
    }

    public float BatteryLevel
    {
        get
        {
            int seconds, percent;
            var state = SDL_GetPowerInfo(&seconds, &percent);
            if (state is SDL_PowerState.SDL_POWERSTATE_ERROR or SDL_PowerState.SDL_POWERSTATE_UNKNOWN
                or SDL_PowerState.SDL_POWERSTATE_NO_BATTERY) return 0;
            return percent < 0 ? 0 : percent / 100f;
        }
    }

    public bool HasNetwork => NetworkInterface.GetIsNetworkAvailable();
}
