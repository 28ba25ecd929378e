/*
 * Puts several game widgets on one page and feeds them made-up values. Three templates hold the
 * markup; Build registers two of them by id, instantiates the page through the container's
 * factory, and then sets up the widgets it finds there. Update works out the seconds left and the
 * bar heights from the time and passes them to the widgets kept in fields. Names, ids and tags in
 * the markup are repeated in the code, so they must change together.
 */
using Kestrine.Game.Widgets;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Players;
using Kestrine.Model.Assets;
using Kestrine.Model.Cosmetics;

namespace Gallery.Scenes.Toolkit;

/// <summary>
/// A ring and a number that count down, bars that follow values, a banner with its own colours, emotes of which two are locked, a picture
/// that covers its frame, and one that fits into its frame.
/// </summary>
public sealed class MoreWidgets : GalleryScene
{
    /// <summary>
    /// Build looks up the number by the path Ring/Left. The ring's colour steps act on the ring and
    /// on that number, and numberOfBars must match the length of the heights array. The
    /// gallery/choice templates used here have to be registered before this page is instantiated.
    /// </summary>
    const string Page = """
        <Template id="gallery/more" at="fill">
          <Image color="#1A0F41"/>

          <Object name="Ring" at="top" size="420 420" inset="0 90">
            <Image sprite="@hud/countdown_ring" type="Filled" fillMethod="Radial360" fillOrigin="2"/>
            <TimeElementCircleFill fillImage="#." colorTargets="#. #Left"><TimeElementColorStep atSecondsLeft="4" color="#FF6B5E"/><TimeElementColorStep color="#FFC14D"/></TimeElementCircleFill>
            <Object name="Left" at="center" size="300 200"><TamberText font="@title" fontSize="150" wrap="false"/></Object>
          </Object>

          <Object name="Bars" at="top" size="960 260" inset="0 580"><HistogramElement barContainer="#." barPrefab="#Bar" numberOfBars="12"/>
            <HorizontalLayoutGroup spacing="18" alignment="LowerCenter" controlWidth="true" expandWidth="true"/>
            <Object name="Bar" size="60 60"><Image sprite="@ui/round" type="Sliced" color="#6CF5C2" pixelsPerUnitMultiplier="3"/></Object>
          </Object>

          <Use template="people/banner" name="Banner" at="top" inset="0 900"/>

          <Object name="Emotes" at="top" height="220" inset="60 1270">
            <HorizontalLayoutGroup spacing="30" alignment="MiddleCenter"/>
            <Use template="gallery/choice" name="1"/><Use template="gallery/choice" name="2"/><Use template="gallery/choice" name="3"/><Use template="gallery/choice" name="4"/>
          </Object>

          <Object name="Covers" at="bottom-left" size="450 250" inset="60 110"><Image color="#0B0420"/><RectMask/>
            <Object name="Picture" at="center" size="10 10"><EnvelopeTextureInParentElement target="#." parent="#Covers" image="#."/><RawImage texture="@cosmetics/icons/owl"/></Object>
          </Object>
          <Object name="Fits" at="bottom-right" size="450 250" inset="60 110"><Image color="#0B0420"/>
            <Object name="Picture" at="center" size="10 10"><FitTextureInParentElement target="#." parent="#Fits" image="#."/><RawImage texture="@cosmetics/icons/owl"/></Object>
          </Object>
        </Template>
        """;

    /// <summary>
    /// The Lock object serves as the selector's locked button and also decides the Locked state,
    /// which is on while that object is active. It fills the choice and comes after the emote, so
    /// it covers it.
    /// </summary>
    const string Choice = """
        <Template id="gallery/choice" size="200 200">
          <EmojiSelectorElement emojiElement="#Emote" state="#." lockedButton="#Lock"/><FlowMultiToggle><State name="Locked" activeWhileOn="#Lock"/></FlowMultiToggle>
          <Use template="screens/profile/emote" name="Emote"/>
          <Object name="Lock" at="fill"><Image sprite="@ui/round" type="Sliced" color="#0B0420B0"/><UIButton inputComponent="#."/><UIInteractionComponent/>
            <Object name="Icon" at="center" size="70 70"><Image sprite="@icons/lock" touchable="false"/></Object>
          </Object>
        </Template>
        """;

    /// <summary>
    /// The elementTag values back and line are the tags that the modifiers in Build carry. The
    /// Level label is where the card's season level goes.
    /// </summary>
    const string Card = """
        <Template id="gallery/card" at="fill">
          <CallingCardVisualsElement seasonLevelLabel="#Level" modifiableElements="#Back #Frame"/>
          <Object name="Back" at="fill"><CmsModifiableGradientElement elementTag="back" backgroundGradient="#."/><FlowImage><GradientCore/></FlowImage></Object>
          <Object name="Frame" at="bottom" height="16"><CmsModifiableGraphicElement elementTag="line" graphic="#."/><Image/></Object>
          <Object name="Level" at="center" size="400 200"><TamberText font="@title" fontSize="130" color="#FFF6EA" wrap="false"/></Object>
        </Template>
        """;

    /// <summary>
    /// The countdown runs at four times the real speed, so 9.6 of its 10 seconds pass in this time
    /// and the number ends at 1.
    /// </summary>
    public override float Duration => 2.4f;

    TimeElementCircleFill ring = null!;
    TamberText left = null!;
    HistogramElement bars = null!;
    /// <summary>
    /// Filled anew in each update rather than allocated again, with one value for each of the
    /// twelve bars.
    /// </summary>
    readonly float[] heights = new float[12];

    public override void Build()
    {
        // The bindings are made while the container starts, before the page's factory is resolved
        // from it.
        var context = CanvasFixture.Start(static container =>
        {
            container.Bind<GameConfig>().FromInstance(Config.GameConfig);
            container.Bind<IStreamableImageController>().From<ShippedImages>();
        });
        // The ids must be known before they are used: the page names gallery/choice in its markup,
        // and the calling card asks for gallery/card in its setup.
        foreach (var (id, text) in new[] { ("gallery/choice", Choice), ("gallery/card", Card) })
            Assets.Provide(id, Template.Parse(id, text));
        var page = context.Container.Resolve<VantorFactory>()!.InstantiateFromPrefab(
            Template.Parse("gallery/more", Page).Original, context.Container.Resolve<GameCanvas>()!.BottomLayer.Object)!;
        ring = page.GetInChildren<TimeElementCircleFill>()!;
        left = page.Find("Ring/Left")!.Get<TamberText>()!;
        // The same 10 seconds are the starting point in Update; with different numbers the ring
        // would not start full.
        ring.SetTotalTime(TimeSpan.FromSeconds(10));
        bars = page.GetInChildren<HistogramElement>()!;
        bars.Setup();
        // The page's own markup has no CallingCardElement, so this one comes in with a template
        // that the page uses. Its visuals are the Card template, and the two modifiers recolour
        // the parts with the same tags.
        page.GetInChildren<CallingCardElement>()!.Setup(new()
        {
            showsSeasonLevel = true, visualsPrefab = new() { id = "gallery/card" },
            visualModifiers =
            [
                new CmsGradientModifier
                {
                    // Colours are written here without the leading hash that the templates use.
                    tag = "back", gradient = new()
                    {
                        ColorKeys = [new() { Color = "7B2D7C" }, new() { Color = "FF6B5E", Time = 1 }], AlphaKeys = [],
                    },
                }, new CmsGraphicModifier { tag = "line", colour = "FFC14D" },
            ],
        }, new() { seasonLevel = 11 });
        // The index picks the emoji and the lock. The four choices get emojis 4 to 7, so the
        // config needs at least eight, and the third and fourth choice are locked.
        foreach (var (choice, i) in page.GetAllInChildren<EmojiSelectorElement>().Select(static (choice, i) => (choice, i)))
        {
            choice.Setup(Config.GameConfig.Emojis[i + 4], null);
            choice.IsLocked = i > 1;
        }
    }

    public override void Update(float time)
    {
        // Four countdown seconds pass per second, so at 1.5 there are 4 left, the value at which
        // the ring's first colour step is set. Max stops the count at zero from 2.5 on. This local
        // hides the field of the same name, which is why the label is reached through this.
        var left = TimeSpan.FromSeconds(Math.Max(0, 10 - time * 4));
        ring.UpdateTime(left);
        // Rounding up keeps 10 on show at 9.6 seconds and shows 0 when no time is left at all.
        this.left.SetLoc((int)Math.Ceiling(left.TotalSeconds));
        // The heights stay between 0.1 and 1. The 0.7 between neighbours shifts their phase, so a
        // wave runs along the bars.
        for (var i = 0; i < heights.Length; i++) heights[i] = 0.55f + 0.45f * MathF.Sin(i * 0.7f + time * 3);
        bars.UpdateValues(heights, 1);
    }
}
