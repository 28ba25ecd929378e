/*
 * Checks when a template that was loaded in one game is kept for the next. Write puts template
 * files into a temporary content folder, Begin restarts the engine and then turns drawing on or
 * off, and PartOf instantiates a template to show which inner one it uses.
 */
using Vantor.Graphics;
using Vantor.Templates;

namespace Vantor.Tests.Core;

public sealed class AssetReuseTests : EngineTest
{
    readonly DirectoryInfo folder = Directory.CreateTempSubdirectory();

    [Fact]
    public void The_next_game_reuses_unchanged_templates_if_nothing_is_drawn()
    {
        Directory.CreateDirectory(Path.Combine(folder.FullName, "templates"));
        Write("inner", """<Object name="Shipped"/>""");
        Write("outer", """<Use template="inner" name="Part"/>""");
        Assets.ContentFolder = folder.FullName;
        try
        {
            Drawing.IsOn = false;
            var kept = Assets.Load<Template>("outer")!;
            Begin();
            Assert.Same(kept, Assets.Load<Template>("outer"));

            Begin();
            // The code replaces the inner template for this game only. The outer one must use it
            // now, and the shipped one again after the next restart.
            Template.Parse("inner", """<Template id="inner"><Object name="Own"/></Template>""");
            Assert.Equal("Own", PartOf(Assets.Load<Template>("outer")!));

            Begin();
            Assert.Equal("Shipped", PartOf(Assets.Load<Template>("outer")!));
            Begin(isSeen: true);
            Assert.NotSame(kept, Assets.Load<Template>("outer"));
        }
        finally
        {
            // The content folder is a static setting, so it is cleared before the folder is
            // deleted.
            Assets.ContentFolder = null!;
            folder.Delete(recursive: true);
        }
    }

    void Write(string id, string content) =>
        File.WriteAllText(Path.Combine(folder.FullName, "templates", id + ".xml"), $"""<Template id="{id}">{content}</Template>""");

    static void Begin(bool isSeen = false)
    {
        Engine.Restart();
        Drawing.IsOn = isSeen;
    }

    static string PartOf(Template template) => template.Instantiate().Children[0].Children[0].Name;
}
