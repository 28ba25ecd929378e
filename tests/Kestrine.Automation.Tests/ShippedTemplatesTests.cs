using System.Text.RegularExpressions;
using Vantor;
using Vantor.Platforms;

namespace Kestrine.Automation.Tests;

public sealed class ShippedTemplatesTests
{
    [Fact]
    public void Every_template_can_be_loaded_without_warnings()
    {
        Screens.Shell.GameTemplates.Register();
        Vantor.Templates.TemplateValues.RegisterAssembly(typeof(Workshop.Bots.Bot).Assembly);
        Vantor.Templates.TemplateValues.RegisterAssembly(typeof(Dialogs.TrialwickDialog).Assembly);
        using var platform = new HeadlessPlatform();
        Engine.Start(platform);
        try
        {
            var folder = Path.Combine(Assets.ContentFolder, "templates");
            var mistakes = new List<string>();
            // Missing pictures and fonts only cause a warning, and no exception.
            void Listen(EngineLogEntry entry)
            {
                if (entry.Kind != Vantor.LogKind.Info) mistakes.Add(entry.Message);
            }
            EngineLog.Written += Listen;
            foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories))
            {
                var id = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
                try { Template.Parse(id, File.ReadAllText(file)); }
                catch (TemplateException e) { mistakes.Add(e.Message); }
            }
            EngineLog.Written -= Listen;
            Assert.True(mistakes.Count == 0, string.Join('\n', mistakes));
        }
        finally { Engine.Shutdown(); }
    }

    /// <summary>
    /// A button only reacts to a finger if it has a touchable graphic. Other tests wouldn't notice a missing one, since they press buttons
    /// by name.
    /// </summary>
    [Fact]
    public void Every_button_can_be_touched()
    {
        Screens.Shell.GameTemplates.Register();
        Vantor.Templates.TemplateValues.RegisterAssembly(typeof(Workshop.Bots.Bot).Assembly);
        Vantor.Templates.TemplateValues.RegisterAssembly(typeof(Dialogs.TrialwickDialog).Assembly);
        using var platform = new HeadlessPlatform();
        Engine.Start(platform);
        try
        {
            List<string> numb = [];
            var folder = Path.Combine(Assets.ContentFolder, "templates");
            foreach (var file in Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories))
            {
                var id = Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/');
                // The copy stays inactive, since it is only inspected.
                Assets.Load<Template>(id)!.Instantiate(prepare: copy =>
                {
                    copy.Active = false;
                    numb.AddRange(copy.GetAllInChildren<UIInteractionComponent>(includeInactive: true)
                        .Where(static button => !button.Object.GetAllInChildren<Graphic>(includeInactive: true)
                            .Any(static graphic => graphic.Touchable))
                        .Select(button => $"{id}: {button.Object.Name}"));
                }).Destroy();
            }
            Assert.Empty(numb);
        }
        finally { Engine.Shutdown(); }
    }

    [Fact]
    public void Every_text_that_a_template_refers_to_exists()
    {
        var missing = from file in Directory.EnumerateFiles(
            Path.Combine(Assets.ContentFolder, "templates"), "*.xml", SearchOption.AllDirectories)
            from Match named in Regex.Matches(File.ReadAllText(file), "(?:formatTranslation|titleLoc)=\"([^\"]+)\"")
            where Config.LangConfig.GetTranslationById(named.Groups[1].Value) == null
            select $"{Path.GetFileName(file)}: {named.Groups[1].Value}";
        Assert.Empty(missing);
    }
}
