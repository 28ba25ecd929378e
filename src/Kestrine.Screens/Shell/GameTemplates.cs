using System.Globalization;
using Quillon.UI.Flow;

namespace Kestrine.Screens.Shell;

public static class GameTemplates
{
    /// <summary>
    /// Makes the game's types known to templates. Must be called before the first one is loaded: templates only contain the types' names,
    /// which don't load an assembly.
    /// </summary>
    public static void Register()
    {
        Type[] types = [typeof(GameTemplates), typeof(GameController), typeof(GameCanvas), typeof(FlowImage), typeof(DiContext)];
        foreach (var type in types) TemplateValues.RegisterAssembly(type.Assembly);
        // Sounds, currencies and looks of boxes are named: tapAudioTrigger="@UITap", currency="@coins".
        TemplateValues.Register(static text => text.StartsWith('@') ? FindRow(text[1..]) : uint.Parse(text, CultureInfo.InvariantCulture));
    }

    static uint FindRow(string name) =>
        Config.AudioConfig.AudioEvents.FirstOrDefault(sound => sound.idLabel == name)?.id
        ?? Config.GameConfig.Currencies.FirstOrDefault(currency => currency.idLabel == name)?.id
        ?? Config.GameConfig.GachaBoxVisuals.FirstOrDefault(look => look.idLabel == name)?.id
        ?? throw new FormatException($"There is no sound, no currency and no look of a box called \"{name}\".");
}
