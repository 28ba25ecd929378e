using System.Globalization;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Shell;

public static class GameTemplates
{
    /// <summary>
    /// Registers the game's types for use in templates. Call this before the first template is loaded: a template contains only the names
    /// of types, and a name doesn't load the assembly that contains the type.
    /// </summary>
    public static void Register()
    {
        Type[] types = [typeof(GameTemplates), typeof(GameController), typeof(GameCanvas), typeof(FlowImage), typeof(DiContext)];
        foreach (var type in types) TemplateValues.RegisterAssembly(type.Assembly);
        // Templates refer to sounds, currencies and looks of boxes by name, as in tapAudioTrigger="@UITap" or currency="@coins".
        TemplateValues.Register(static text => text.StartsWith('@') ? FindRow(text[1..]) : uint.Parse(text, CultureInfo.InvariantCulture));
    }

    static uint FindRow(string name) =>
        Config.AudioConfig.AudioEvents.FirstOrDefault(sound => sound.idLabel == name)?.id
        ?? Config.GameConfig.Currencies.FirstOrDefault(currency => currency.idLabel == name)?.id
        ?? Config.GameConfig.GachaBoxVisuals.FirstOrDefault(look => look.idLabel == name)?.id
        ?? throw new FormatException($"There is no sound, no currency and no look of a box called \"{name}\".");
}
