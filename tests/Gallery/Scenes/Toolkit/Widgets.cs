/*
 * Puts a page of small controls on a canvas and works them with simulated fingers. Build starts a
 * context with the bindings it needs, creates the page from the template text, and then fills in
 * what the template can't hold: the time, the cards, the toggles of the group and the heights of
 * some gaps. Update replays a fixed schedule of touches through Tap and Swipe, which find their
 * targets by object name. Build must have run before, since it sets the page that they search.
 */
using Kestrine.Game.UI.Controls;
using Kestrine.Game.Widgets.Cosmetics;
using Kestrine.Game.Widgets.Countdowns;
using Kestrine.Game.Widgets.Players;
using Quillon.UI.Controls;
using Quillon.UI.Lists;

namespace Gallery.Scenes.Toolkit;

/// <summary>
/// Small elements that any screen can use. A finger turns a page, taps a third toggle although only two can be on, and scrolls a list.
/// </summary>
public sealed class Widgets : GalleryScene
{
    /// <summary>
    /// The object names are used from outside the template too: Update looks up Switches/1 to
    /// Switches/3, Pages and List, so a renamed object must be renamed there as well. The strip is
    /// three screens of 1080 wide, 3240 in all, and its banners start at 60, 1140 and 2220, one
    /// screen apart; a further banner needs a wider strip and a higher NumScreens.
    /// </summary>
    const string Page = """
        <Template id="gallery/widgets" at="fill">
          <Image color="#1A0F41"/>

          <Object name="Sea" at="top" height="400"><LowPolyWavesUIElement color="#4B2A86" rgbScale="0.16"/>
            <Object name="Left" at="bottom" size="700 150" inset="0 70">
              <TimeElementIndividualLabels daysLabel="#Days" hoursLabel="#Hours" minutesLabel="#Minutes"/>
              <HorizontalLayoutGroup spacing="50" alignment="MiddleCenter" controlWidth="true" controlHeight="true"/>
              <Object name="Days"><TamberText formatTranslation="time-element-d" font="@title" fontSize="110" color="#FFF6EA" wrap="false"/></Object>
              <Object name="Hours"><TamberText formatTranslation="time-element-h" font="@title" fontSize="110" color="#FFF6EA" wrap="false"/></Object>
              <Object name="Minutes"><TamberText formatTranslation="time-element-m" font="@title" fontSize="110" color="#FFF6EA" wrap="false"/></Object>
            </Object>
          </Object>

          <Object name="Pages" at="top" height="360" inset="0 440"><Image color="#FFFFFF00"/><RectMask/>
            <ScrollView content="#Strip" vertical="false"/><ScrollRectSnap StartScreen="0" NumScreens="3" SnapTime="0.25"/>
            <Object name="Strip" at="left" width="3240" pivot="0 0.5">
              <Object name="1" at="left" size="960 320" inset="60 0"><Use template="people/banner" name="Banner"/></Object>
              <Object name="2" at="left" size="960 320" inset="1140 0"><Use template="people/banner" name="Banner"/></Object>
              <Object name="3" at="left" size="960 320" inset="2220 0"><Use template="people/banner" name="Banner"/></Object>
            </Object>
          </Object>

          <Object name="Switches" at="top-left" size="500 110" inset="60 850"><MultiToggleGroup maxActive="2"/>
            <HorizontalLayoutGroup spacing="26"/>
            <Use template="controls/toggle" name="1"/><Use template="controls/toggle" name="2"/><Use template="controls/toggle" name="3"/>
          </Object>

          <Object name="Hearts" at="top-right" size="330 90" inset="60 856"><ImageFillBar fillImages="#1/Full #2/Full #3/Full" fillSource="@icons/heart" fillAmount="0.7"/>
            <HorizontalLayoutGroup spacing="20" controlWidth="true" controlHeight="true"/>
            <Object name="1"><Image sprite="@icons/heart" color="#0B0420"/><Object name="Full" at="fill"><Image/></Object></Object>
            <Object name="2"><Image sprite="@icons/heart" color="#0B0420"/><Object name="Full" at="fill"><Image/></Object></Object>
            <Object name="3"><Image sprite="@icons/heart" color="#0B0420"/><Object name="Full" at="fill"><Image/></Object></Object>
          </Object>

          <Object name="Emotes" at="top" height="220" inset="60 1010">
            <HorizontalLayoutGroup spacing="30" alignment="MiddleCenter"/>
            <Use template="screens/profile/emote" name="1"><Set on="."><EmojiAutoLoader emojiElement="#." emojiToLoad="1"/></Set></Use>
            <Use template="screens/profile/emote" name="2"><Set on="."><EmojiAutoLoader emojiElement="#." emojiToLoad="2"/></Set></Use>
            <Use template="screens/profile/emote" name="3"><Set on="."><EmojiAutoLoader emojiElement="#." emojiToLoad="3"/></Set></Use>
            <Use template="screens/profile/emote" name="4"><Set on="."><EmojiAutoLoader emojiElement="#." emojiToLoad="4"/></Set></Use>
          </Object>

          <Object name="List" at="bottom" height="620" inset="60 0"><Image color="#0B042060"/><RectMask/>
            <MomentumListScrollRect content="#Rows" horizontal="false"/><MomentumListElement elementPrefab="#Row" gapPrefab="#Gap" scrollRect="#."/>
            <Object name="Rows" at="top" pivot="0.5 1"><VerticalLayoutGroup controlWidth="true" expandWidth="true" controlHeight="true"/><ContentFitter vertical="Preferred"/>
              <Object name="Row"><MomentumListItemElement/><LayoutElement preferred="-1 130"/><Image sprite="@ui/row" type="Sliced"/></Object>
              <Object name="Gap"><MomentumListGapElement layoutElement="#."/><LayoutElement preferred="-1 16"/></Object>
            </Object>
          </Object>
        </Template>
        """;

    /// <summary>
    /// The last touch ends by 1.48, which leaves about 0.9 seconds in which the list can run on.
    /// </summary>
    public override float Duration => 2.4f;

    SceneObject page = null!;

    public override void Build()
    {
        // The bindings are made while the context starts, before the container is asked for the
        // factory that creates the page.
        var context = CanvasFixture.Start(static container =>
        {
            container.Bind<GameConfig>().FromInstance(Config.GameConfig);
            container.Bind<IStreamableImageController>().From<ShippedImages>();
        });
        page = context.Container.Resolve<VantorFactory>()!.InstantiateFromPrefab(
            Template.Parse("gallery/widgets", Page).Original, context.Container.Resolve<GameCanvas>()!.BottomLayer.Object)!;
        page.GetInChildren<TimeElementIndividualLabels>()!.UpdateTime(new(2, 17, 45, 0));
        var cards = Config.CallingCardsConfigHandle.Data.CallingCards;
        // Zip pairs banners and cards in order and stops at the shorter side, so with fewer cards
        // than banners the last banners aren't set up.
        foreach (var (banner, card) in page.GetAllInChildren<CallingCardElement>().Zip(cards)) banner.Setup(card);
        var switches = page.GetInChildren<MultiToggleGroup>()!;
        // Enters the toggles in the group by hand, since the template only places them under it;
        // the group's limit of two then has three toggles to act on.
        foreach (var toggle in switches.GetAllInChildren<Toggle>()) switches.AddToggle(toggle);
        var gaps = page.GetInChildren<MomentumListElement>()!.Gaps;
        // Makes the gaps 2, 5, 8 and so on 70 high instead of the template's 16, so the list has
        // to cope with uneven distances.
        for (var i = 2; i < gaps.Count; i += 3) gaps[i].Height = 70;
    }

    /// <summary>
    /// Each call passes the time since its own gesture began, which is negative before the start
    /// and ignored then. The starts lie further apart than the 0.18 seconds that a gesture can
    /// last, so one finger has left before the next comes down, and each has its own number.
    /// </summary>
    public override void Update(float time)
    {
        Tap("Switches/1", 1, time - 0.1f);
        Tap("Switches/2", 2, time - 0.3f);
        Tap("Switches/3", 3, time - 0.5f);
        Swipe("Pages", 4, time - 0.7f, new(-260, 0));
        Swipe("List", 5, time - 1.3f, new(0, 300));
    }

    /// <summary>
    /// A tap is a swipe over no distance: it begins, rests and ends at the centre of the target.
    /// </summary>
    void Tap(string place, int finger, float time) => Swipe(place, finger, time, default);

    /// <summary>
    /// Sends one touch per call while the gesture lasts: Began before 0.02, Moved until 0.15, then
    /// Ended. The frames must be close enough that one falls into the first 0.02 seconds and one
    /// into the last 0.03, or the touch lacks its beginning or its end.
    /// </summary>
    void Swipe(string place, int finger, float time, Vector2 by)
    {
        const float Seconds = 0.15f;
        if (time is < 0 or > Seconds + 0.03f) return;
        var area = page.Find(place)!.Rect!.ScreenArea;
        // Distances are given for a screen 1080 wide and scaled to the real one: at a width of
        // 540, -260 becomes -130. Min keeps the finger at its goal during the last 0.03 seconds,
        // so the touch ends where the movement stopped.
        var at = area.Center + by * Math.Min(time / Seconds, 1) * (Display.Width / 1080f);
        Input.Inject(finger, time < 0.02f ? TouchPhase.Began : time < Seconds ? TouchPhase.Moved : TouchPhase.Ended, at);
    }
}
