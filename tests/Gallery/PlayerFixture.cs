/*
 * Runs a real game client for a fresh player and builds the menus' container on top of it. The
 * constructor starts the session, seeds the random numbers, and links the client's bindings into a
 * context that also has the canvas and screen services. The client's events then get that
 * context's container. Scenes resolve services with Get, change the player through commands such
 * as those in OpenBox, and create screens with AddDialog.
 */
using Kestrine.Game.Alone;
using Kestrine.Game.Commands;
using Kestrine.Game.Sound;
using Kestrine.Rules.Boxes;
using Kestrine.Rules.Execution;
using Kestrine.Rules.Outside;
using Kestrine.Rules.Rewards;
using Kestrine.Rules.Session;
using Kestrine.Screens.PrizeStage;
using Kestrine.Screens.Rewards;
using Quillon.Serialisation;
using Vantor;

namespace Gallery;

/// <summary>
/// A new player with the game's own configuration and rules, and the services that the menus need. The profile is kept in memory.
/// </summary>
public sealed class PlayerFixture : ICustomProfileSaveLoadable
{
    public readonly MorvicGameClient Client;
    public readonly DiContext Context;
    /// <summary>
    /// The only storage of the profile. It is null until the client first saves, so a new fixture
    /// starts with a new player.
    /// </summary>
    TesselItem? profile;

    public PlayerFixture(Action<DiVantorContainer>? install = null)
    {
        MorvicEnvironment.IsDebug = true;
        // Created before the client, which needs it in its settings, but it only gets its
        // container at the end, when the context exists.
        MorvicEventsDispatcher events = new();
        // Passing this object as the last argument makes the client load and save through the
        // explicit methods at the end of the class.
        MorvicClientSettings settings = new(
            new MorvicGameSetup(new(), new MorvicClientTime(ServerTime.Instance)), Root, StorageMode.Local, this)
        {
            EventDispatcher = events, ExternalDiBindingsRegistra = new StubExternalLogicInstaller("gallery"),
        };
        Client = new(settings, new MorvicToRpcExecuter(new NoWriteAccessGameService()));
        // The session has to be started before the client's container is used for the random
        // numbers and before any command is executed.
        Client.StartSession(
            new StartMorvicSessionRequest(Root) { clide = "gallery", morvicData = new(Root) { clide = "gallery" }, session = new(Root) },
            null);
        // A fixed seed, so that random rewards are the same in every picture.
        Client.DiContainer!.Resolve<UserRandoms>()!.RandomizeAll(new(1));
        // Answers the first questionnaire in the configuration for the new player, before the
        // menus are built.
        Client.Execute(new AnswerQuestionnaire_MorvicAudit(Root) { questionnaire = Config.GameConfig.Questionnaires[0] });

        Kestrine.Screens.Shell.GameTemplates.Register();
        InitTexts(Config.LangConfig);
        Context = DiContext.Create<DiContext>("Player", [new DiInstallerCallback(container =>
        {
            container.Bind<IDiUpdater>().And<IDiLateUpdater>().From<DiVantorBehaviour>();
            container.Bind<ICoroutineRunner>().From<BaseCoroutineRunner>();
            container.Bind<EventBus>();
            container.Bind<ConfigHandle<GameConfig>>().FromInstance(Config.GameConfigHandle);
            container.Bind<ConfigHandle<AudioConfig>>().FromInstance(Config.AudioConfigHandle);
            container.BindCanvas();
            container.Bind<UIContainer>();
            container.Bind<ScreenManager>();
            // Makes the client's services available to the screens. On a conflict, KeepOriginal
            // lets the bindings already made in this container win, so their order relative to
            // this line matters.
            container.LinkBindingsFrom(Client.DiContainer!, DiLinkBindingConflictStrategy.KeepOriginal);
            container.Bind<IMorvicClient>().And<MorvicGameClient>().FromInstance(Client);
            container.Bind<TransactionStepRewarderHelper>().Lazy();
            container.Bind<DeluxeBeatmapsClient>().Lazy();
            container.Bind<Signal<GachaOpeningSequenceVisualChangedEvent>>();
            container.Bind<Kestrine.Game.Delivery.BeatmapDataAssetsLoader>();
            container.Bind<Kestrine.Game.Delivery.IStreamableImageController>().From<Kestrine.Game.Delivery.ShippedImages>();
            container.Bind<Kestrine.Game.Configuration.KestrineFeatureScaling>();
            container.Bind<IMusicEQController>().FromInstance(new Silence());
            container.BindSignal<MusicStarted>();
            container.Bind<DeviceSettings>().FromInstance(new DeviceSettings());
            Kestrine.Game.App.KestrineAppAnalytics.BindTo(container);
            // Runs last, when the client's services are linked and the screen services bound, so a
            // scene can build on all of them.
            install?.Invoke(container);
        })]);
        Assets.Load<Template>("text_tags")!.Instantiate(Context.Object);
        // Can't happen earlier, because the dispatcher needs the container of the finished
        // context.
        events.SetSessionContainer(Context.Container);
        Client.StartUpdatingExecutionTime(Context.Object);
    }

    /// <summary>Initialises the texts in the device's language, as the game does.</summary>
    public static void InitTexts(Kestrine.Model.Languages.LangConfig texts)
    {
        // The language is read after Init, so that the font uses the one that the texts were
        // initialised with. The preferences are kept in memory.
        TamberLang.Init(texts, new MemoryPrefsStorage());
        Vantor.Text.Font.Language = Lang.Language;
    }

    /// <summary>
    /// The root of the shared configuration, not one of this fixture's own. Commands are created in
    /// it, as the templates they refer to come from the same configuration.
    /// </summary>
    public TesselRoot Root => Config.GameConfigHandle.Root;
    public T Get<T>() where T : class => Context.Container.Resolve<T>()!;

    /// <summary>Opens a box of this kind as if it had waited in a slot, and returns what it gave.</summary>
    public Transaction OpenBox(string label)
    {
        // Find returns null for an unknown label, and reading the id below then throws.
        var box = Array.Find(Config.GameConfig.GachaBoxTemplates, box => box.idLabel == label)!;
        Client.Execute(new Cheat_MorvicAudit(Root) { cheat = CheatType.ForceGachaBox, value1 = (int)box.id });
        // Takes the first active slot, where the forced box is expected. A new player has few
        // boxes, but after several calls it is worth checking that the first slot is the intended
        // one.
        var slot = Get<CampaignGachaBoxesSystem>().GetActiveSlots()[0].template!;
        Client.Execute(new StartCountdownOnCampaignGachaBox_MorvicAudit(Root) { slotTemplate = slot });
        // The countdown must have started before time is skipped, and must be over before the box
        // is opened. The value is 60 * 24 = 1440.
        Client.Execute(new Cheat_MorvicAudit(Root) { cheat = CheatType.SkipTime, value1 = 60 * 24 });
        // Opening reports its rewards as an event, so the transaction is captured while the
        // command executes.
        return Client.ExecuteAndCaptureEvent<Transaction>(new OpenCampaignGachaBox_MorvicAudit(Root) { slotTemplate = slot }).Value!;
    }

    /// <summary>Adds a screen to the dialogs' layer, ready to be set up and entered.</summary>
    public T AddDialog<T>(string template) where T : UIDialog
    {
        var dialog = Get<VantorFactory>().InstantiateFromPrefab<T>(
            Assets.Load<Template>(template)!.Original, Get<GameCanvas>().DialogLayer.Object)!;
        // Called by hand, because the dialog is instantiated directly and not requested from the
        // ScreenManager. Setting it up and entering it is left to the caller.
        dialog.OnLoaded();
        return dialog;
    }

    /// <summary>
    /// Stands in where screens ask for the music's equaliser. Listeners aren't kept, so they never
    /// get a change.
    /// </summary>
    sealed class Silence : IMusicEQController
    {
        public void AddListener(int numBars, IMusicEQChangeListener listener) { }
        public void RemoveListener(int numBars, IMusicEQChangeListener listener) { }
        public void GenerateFakeData() { }
        public void SetEQShouldBeActive(bool shouldBeActive) { }
    }

    /// <summary>
    /// Calls back at once, with null if nothing was saved yet.
    /// </summary>
    void ICustomProfileSaveLoadable.Load(Action<TesselItem?> loadedCallback) => loadedCallback(profile);
    void ICustomProfileSaveLoadable.Save(TesselItem saveItem) => profile = saveItem;
    /// <summary>
    /// Compares with the last item passed to Save, so an item saved earlier no longer counts.
    /// </summary>
    bool ICustomProfileSaveLoadable.HasSaved(TesselItem item) => profile == item;
}
