/*
 * Uses the finished FlowShapes scene as background and hangs a FlowBgController on its canvas,
 * then adds a template with a FlowBgBlurrer once time reaches 0.4. Build has to run before Update,
 * because both find the canvas by its name.
 */
using Quillon.UI.Blur;

namespace Gallery.Scenes.Toolkit;

/// <summary>A dialog opens over a screen full of shapes, which are then blurred.</summary>
public sealed class DialogBlur : GalleryScene
{
    SceneObject? dialog;

    public override float Duration => 1;

    public override void Build()
    {
        new FlowShapes().Build();
        SceneObject.FindInScenes("Canvas")!.Add<FlowBgController>();
    }

    public override void Update(float time)
    {
        // The dialog field doubles as a flag: once it is set, later updates stop here instead of
        // stacking another dialog on the canvas.
        if (time < 0.4f || this.dialog) return;
        var template = Vantor.Templates.Template.Parse("dialog", """
            <Template id="dialog" at="fill">
              <FlowBgBlurrer/>
              <Object name="Shadow" at="center" size="560 400"><FlowImage color="#00000090"><SoftEdgeExtension width="60"/></FlowImage></Object>
              <Object name="Panel" at="center" size="560 400">
                <FlowImage><GradientExtension topLeft="#5A30A0" topRight="#4A2590" bottomLeft="#2A1458" bottomRight="#2A1458"/><SoftEdgeExtension/></FlowImage>
              </Object>
            </Template>
            """);
        this.dialog = template.Instantiate(SceneObject.FindInScenes("Canvas"));
    }
}
