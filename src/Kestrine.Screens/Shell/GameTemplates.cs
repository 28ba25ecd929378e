using Quillon.UI.Flow;

namespace Kestrine.Screens.Shell;

public static class GameTemplates
{
    /// <summary>To be called before the first template loads: an assembly is loaded when something of it is used, and templates only name things.</summary>
    public static void Register()
    {
        foreach (var type in (Type[])[typeof(GameTemplates), typeof(GameCanvas), typeof(FlowImage)])
            TemplateValues.RegisterAssembly(type.Assembly);
    }
}
