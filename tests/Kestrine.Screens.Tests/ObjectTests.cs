/*
 * Makes objects through the stage's factory, a shared pool and a local row pool, then checks when
 * their services arrive, in which order requests are answered and what stays in the scene. The
 * constructor registers this assembly and provides one asset whose template holds a Thing, before
 * a test can ask for it. Thing notes at its creation whether its event bus was there, and Listener
 * writes the same into a list when the pool makes a copy. Assets may take some frames to load, so
 * tests wait with stage.Until before they judge the result.
 */
using Kestrine.Screens.Journey;
using Quillon.UI.Pools;

namespace Kestrine.Screens.Tests;

/// <summary>Objects that need services, made one by one or kept in pools.</summary>
public sealed class ObjectTests : IDisposable
{
    readonly Stage stage = new(container => container.Bind<KestrinePooling>());
    static readonly VantorAsset asset = new() { id = "test/thing", name = "thing" };

    public ObjectTests()
    {
        // The template below names Thing, a class of this assembly, so the assembly is registered
        // before that template is parsed.
        TemplateValues.RegisterAssembly(typeof(ObjectTests).Assembly);
        Assets.Provide(asset.id, Template.Parse(asset.id, $"<Template id=\"{asset.id}\"><Thing/></Template>"));
    }

    public void Dispose() => stage.Dispose();

    sealed class Thing : Component
    {
        /// <summary>
        /// Stays null until a service is injected, which is exactly what HasServices tests.
        /// </summary>
        [Inject] readonly EventBus eventBus = null!;
        public bool HasServices => eventBus is not null;
        public bool HadServicesWhenCreated { get; private set; }
        /// <summary>
        /// Keeps the answer of this moment. HasServices read later would be true even if the bus
        /// had been injected after creation.
        /// </summary>
        protected override void OnCreated() => HadServicesWhenCreated = HasServices;
    }

    sealed class Plain(string name)
    {
        [Inject] public readonly EventBus EventBus = null!;
        public string Name => name;
    }

    sealed class Listener(List<string> heard, string name) : IKestrinePoolingListener
    {
        /// <summary>
        /// Reads HasServices during the call, so an entry "a True" proves that the copy had its
        /// services before listeners heard of it.
        /// </summary>
        public void OnKestrinePoolInstanceCreated(PooledGameObject instance) => heard.Add($"{name} {instance.Get<Thing>()!.HasServices}");
    }

    [Fact]
    public void An_effect_is_scaled_together_with_its_source_rectangle()
    {
        var sizer = stage.Factory.InstantiateFromPrefab<StarMilestonesVFXSizer>(Template.Parse("test/effect", """
            <Template id="test/effect">
              <StarMilestonesVFXSizer sourceRect="#Source" toScaleTransform="#Effect"/>
              <Object name="Source" at="center" size="200 10"/><Object name="Effect" scale="2 2 2"/>
            </Template>
            """).Original)!;
        var (source, effect) = (sizer.Object.Children[0].Rect!, sizer.Object.Children[1]);
        // Takes the width of 200 and the scale of 2 as the base, so it must run before the width
        // changes.
        sizer.Capture();
        source.Width = 300;
        Engine.Frame();
        // The width grew from 200 to 300, a factor of 1.5, so the scale of 2 becomes 3 on all
        // three axes, although the height stayed the same.
        Assert.Equal(new(3), effect.LocalScale);
    }

    [Fact]
    public void Objects_from_the_factory_already_have_their_services_when_they_are_created()
    {
        Assert.True(stage.Factory.InstantiateFromPrefab<Thing>(Assets.Load<Template>(asset.id)!.Original)!.HadServicesWhenCreated);
        // The text fills the constructor's parameter, while the bus comes through the injected
        // field, so both ways are checked on a class that isn't a component.
        var plain = (Plain)stage.Factory.Instantiate(typeof(Plain), "a name");
        Assert.Equal(("a name", stage.Get<EventBus>()), (plain.Name, plain.EventBus));
    }

    [Fact]
    public void A_factory_delivers_requested_assets_in_order_but_none_after_it_was_destroyed()
    {
        // This asset is loaded from the disk, so it isn't available at once.
        var shipped = new VantorAsset { id = "controls/toggle" };
        var answers = new List<string>();
        stage.Factory.LoadAsync<Template>(shipped, _ =>
        {
            // The inner request is made while the first is being answered, when the asset is
            // already loaded. Its answer is expected before "second", although that request was
            // made earlier.
            answers.Add("first");
            stage.Factory.LoadAsync<Template>(shipped, _ => answers.Add("inner"));
        });
        stage.Factory.LoadAsync<Template>(shipped, _ => answers.Add("second"));
        // A request for a list is answered once, with a flag for each asset. One of these two
        // doesn't exist, which gives "1 of 2" instead of no answer.
        stage.Factory.LoadAsync<Template>(
            [shipped, new() { id = "test/missing" }], all => answers.Add($"{all.Count(one => one)} of {all.Count}"));
        Assert.Empty(answers);
        Assert.True(stage.Until(() => answers.Count == 4));
        Assert.Equal(["first", "inner", "second", "1 of 2"], answers);

        stage.Factory.InstantiateFromVantorAssetAsync<UIButton>(
            new() { id = "controls/text_button" }, late => answers.Add(late ? "?" : "too late"));
        // The button is still being loaded here. Its callback must come nevertheless, with an
        // object that counts as false, so that a caller isn't left waiting.
        stage.Factory.OnDiDestroyed();
        Assert.True(stage.Until(() => answers.Count == 5));
        Assert.Equal("too late", answers[^1]);
        stage.Factory.InstantiateUIDialog<UIDialog>(asset, answer => answers.Add(answer ? "?" : "none"));
        // No frame has passed since the request, so a destroyed factory has to answer at once.
        Assert.Equal("none", answers[^1]);
        // A dialog that never opens must not leave the input locked.
        Assert.False(stage.Locker.Locked);
    }

    [Fact]
    public void An_asset_is_instantiated_even_without_a_callback()
    {
        var parent = stage.Canvas.DialogLayer.Object;
        stage.Factory.InstantiateFromVantorAsset<SceneObject>(asset, null, parent);
        stage.Factory.InstantiateFromVantorAsset<SceneObject>(asset, parent, false, null);
        // Without a callback the children of the parent are the sole sign of success, one from
        // each overload.
        Assert.True(stage.Until(() => parent.Children.Count == 2));
    }

    [Fact]
    public void A_template_without_the_requested_component_leaves_no_object_behind()
    {
        // Null means no answer yet and false an answer without a dialog, so the wait below can't
        // end before the callback has run.
        bool? hasCome = null;
        stage.Factory.InstantiateFromVantorAssetAsync<UIDialog>(asset, dialog => hasCome = dialog != null, stage.Canvas.DialogLayer.Object);
        Assert.True(stage.Until(() => hasCome == false));
        stage.Frames();
        Assert.Empty(stage.Canvas.DialogLayer.Object.Children);
    }

    [Fact]
    public void Objects_of_a_pool_are_created_in_advance_and_are_not_destroyed_after_use()
    {
        var pool = stage.Get<KestrinePooling>();
        var heard = new List<string>();
        var twice = new Listener(heard, "a");
        pool.AddPoolingListener(twice);
        pool.AddPoolingListener(twice);
        // Adding the listener twice counts twice, and one removal leaves one registration. Two
        // copies therefore give two entries, where four would mean that nothing was removed.
        pool.RemovePoolingListener(twice);
        Assert.Null(pool.TryGet(asset));
        pool.PrePool(asset, 2);
        // Two copies are already on their way, so asking for one adds none. The three frames after
        // the wait give a surplus copy time to be reported.
        pool.PrePool(asset, 1);
        Assert.True(stage.Until(() => heard.Count == 2));
        stage.Frames(3);
        Assert.Equal(["a True", "a True"], heard);
        // A copy without the requested component stays in the pool, since the caller couldn't return it.
        Assert.Null(pool.TryGetC<Canvas>(asset, stage.Canvas.TopLayer.Object));
        Assert.Null(stage.Canvas.TopLayer.Object.GetInChildren<Thing>());

        var thing = pool.TryGetC<Thing>(asset, stage.Canvas.TopLayer.Object)!;
        // After four frames the 0.1 seconds aren't over, after eight they are. The copy is then
        // inactive but not destroyed, and its timer is gone, so it can't end the next use of the
        // copy.
        DestroyAfterTime.Add(thing.Object, 0.1f, removeComponent: true);
        stage.Frames(4);
        Assert.True(thing.Object.Active);
        stage.Frames(4);
        Assert.Equal((false, false), (thing.Object.Active, thing.IsDestroyed));
        Assert.Null(thing.Get<DestroyAfterTime>());

        var alone = new SceneObject("Alone");
        // This object belongs to no pool, so the same timer destroys it.
        DestroyAfterTime.Add(alone, 0.1f, removeComponent: false);
        stage.Frames(8);
        Assert.True(alone.IsDestroyed);
    }

    [Fact]
    public void A_panel_reuses_its_rows()
    {
        var panel = new SceneObject("Panel", stage.Canvas.TopLayer.Object);
        var row = new SceneObject("Row", panel).Add<UIRect>();
        // The given row serves as the model and is hidden. It remains the panel's first child,
        // which explains the leading false further down.
        var rows = new LocalPrefabPool<UIRect>(stage.Factory, row);
        Assert.False(row.Object.Active);
        var first = rows.GetNext()!;
        // Rows may be added during the enumeration.
        foreach (var _ in rows.GetVisibleItems)
            if (rows.NumVisibleItems < 3)
                rows.GetNext();
        // Starts handing out from the first row again. HideRemaining then hides the two rows not
        // asked for since, so the panel keeps its model and three rows, with one of them visible.
        rows.ResetIndex();
        Assert.Same(first, rows.GetNext());
        rows.HideRemaining();
        Assert.Equal([false, true, false, false], panel.Children.Select(child => child.Active));
        Assert.Equal([first], rows.GetVisibleItems);
    }
}
