/*
 * Checks the binary form of the stored records in two ways. Reflection finds every record type
 * with a public parameterless constructor, and Fill, Value and Same build and compare filled
 * records, so new types are covered without a new test. Other tests compare selected records with
 * exact bytes, written in the Protocol Buffers format: a tag of field number times 8 plus wire
 * type, then the value. A failure of those means that data already stored would be read
 * differently.
 */
using System.Collections;
using System.Reflection;
using Quillon.Serialisation;

namespace Kestrine.Model.Tests;

/// <summary>Rules that apply to every stored record.</summary>
public class RecordsTests
{
    /// <summary>
    /// GetConstructor finds only public constructors without parameters, which Fill needs to create
    /// the record.
    /// </summary>
    static readonly Type[] records = [.. typeof(GameConfig).Assembly.GetTypes()
        .Where(type => type.IsAssignableTo(typeof(ProtoItem)) && type.GetConstructor([]) != null)];

    [Fact]
    public void Every_record_can_be_written_and_read_with_all_fields_set()
    {
        // Guards against a search that finds too little, since the loop below would pass with no
        // types at all.
        Assert.InRange(records.Length, 1000, 5000);
        foreach (var type in records)
        {
            var record = Fill(type, 0);
            var bytes = record.ToBytes();
            var copy = ProtoItem.FromBytes(bytes, type, new());
            Assert.IsType(type, copy);
            Assert.True(bytes.AsSpan().SequenceEqual(copy.ToBytes()), $"{type} differs after a round");
            // Equal bytes aren't enough: a field that is never written would be missing from both
            // byte arrays. Comparing the fields finds it.
            foreach (var field in Stored(type))
                Assert.True(Same(field.GetValue(record), field.GetValue(copy)), $"{type}.{field.Name} was lost");
        }
    }

    /// <summary>
    /// An empty row takes one byte of a message, but hundreds of bytes in memory. A message with a million such rows is therefore refused.
    /// </summary>
    [Fact]
    public void A_message_of_empty_rows_is_refused_before_it_fills_the_memory()
    {
        const int Rows = 1_000_000;
        LiveOpsTrackSkinConfig honest = new(new())
        {
            LiveOpsTrackSkins = [.. Enumerable.Range(1, 20_000).Select(i => new LiveOpsTrackSkinTemplate { id = (uint)i })],
        };
        // An ordinary list of 20,000 rows must still be read, so the limit can't simply be a low
        // number of rows.
        Assert.Equal(20_000, ProtoItem.FromBytes<LiveOpsTrackSkinConfig>(honest.ToBytes(), new()).LiveOpsTrackSkins.Length);

        // 0x0A is field 1 with a length, and C0 84 3D is that length: 64 + 4 * 128 + 61 * 16384 =
        // 1,000,000. Each zero byte after it is a row of length 0.
        byte[] hostile = [0x0A, 0xC0, 0x84, 0x3D, .. new byte[Rows]];
        // The counter covers this thread only, so work on other threads doesn't disturb the
        // measurement.
        var before = GC.GetAllocatedBytesForCurrentThread();
        Assert.Throws<InvalidDataException>(() => ProtoItem.FromBytes<LiveOpsTrackSkinConfig>(hostile, new()));
        // The limit is 100 bytes for each row, so a reader that creates the rows first and refuses
        // them later fails here.
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 100 * Rows);
    }

    [Fact]
    public void New_records_have_the_right_defaults_and_binary_form()
    {
        Assert.True(new FeatureFlagsConfig() is { v15_unlimitedPlayButtonFix: true, UseVantorBasedServerTime: true });
        // Both settings start as true, so false has to be written: a missing field would be read
        // as true. E0 01 is the tag of field 28 and F0 01 that of field 30, each followed by 0.
        Assert.Equal(
            "E00100F00100",
            Convert.ToHexString(new FeatureFlagsConfig { v15_unlimitedPlayButtonFix = false, UseVantorBasedServerTime = false }.ToBytes()));
        Assert.True(
            new KestrineScalingModuleTemplate()
                is { setAnroidNativeRefreshRate: true, uiBlur: true, uiFeedbackAnimations: true, liquidGradient: true });
        // The settings that are true by default leave no bytes. There is just the 0x66 in field 1
        // and an empty message in field 2.
        Assert.Equal("08661200", Convert.ToHexString(new KestrineScalingModuleTemplate().ToBytes()));
        Assert.Equal(ZendeskLanguage.English, ProtoItem.FromBytes<ZendeskLocales>([]).ZendeskLanguage);
        // English is what a missing field means, so it isn't written.
        Assert.Empty(new ZendeskLocales().ToBytes());
        Assert.Equal("1A0022002A0032004A0062006A0072007A008201008A0100", Convert.ToHexString(new PlatformNotificationTemplate().ToBytes()));
        Assert.Equal(
            "0A0012001A002200280030003A004A0052005A0062006A0072007A00", Convert.ToHexString(new PlatformNotificationChannel().ToBytes()));
    }

    /// <summary>Existing saves and servers contain records in their current binary form.</summary>
    [Fact]
    public void The_binary_form_of_records_does_not_change()
    {
        (ProtoItem Record, string Bytes)[] forms =
        [
            (new LiveOpsLeaderboardEventBeatmapSet { canBuy = false }, "1800"),
            (new LiveOpsLeaderboardEventTemplate(), "080312001800"),
            (new ShuffleLiveOpsEventSettings { showNewRoosterIfPlaysLeft = false }, "2800"),
            (new LiveOpsBundleConfig(new()), "A80600"),
            (new LiveOpsEmojiConfig(new()) { Settings = new() }, "AA0600"),
            (new EmojiSettings { StartingEmojis_id = [7, 9] }, "10071009"),
            (new LiveOpsEmojiSettings { startingEmojis_id = [7, 9] }, "0A020709"),
            (new LiveOpsProfileIconTemplate(), "08001A00"),
            (new CallingCardTemplate(), "08004200"),
            (new VantorAssetImageAsset { TextureAsset_id = "abc" }, "080312050A03616263"),
            (new CmsGraphicModifier { colour = "FFFFFF", tag = "x" }, "080212080A064646464646461A0178"),
            (new CaseSettings { allCardBoxes_id = [3, 5], cardPickers_id = [3, 5] }, "0A02030510031005"),
            (new MyProfileTO { version = 33 }, "B80321"),
            (new MyProfileTO { nameUidNeedsSync = true }, "980601"),
            (new DatedRoosterItem { key = 5 }, "0805"),
            (new DatedRoosterStringKeyItem(), "0A00"),
            (new SwitchTO { switches = [(ProfileSwitchType)3, (ProfileSwitchType)45] }, "0803082D"),
            (new BeatmapTO { RewardedSource = BeatmapRewardSource.ReactivationBundle }, "7800A00116"),
            (new PlayerHardGates(), "3000"),
            (new PlayerCustomisationsTO { AccuracyTextEnabled = true }, "2001"),
            (new VideoAdInProgressTO { WatchType = VideoAdInProgressType.None }, "0800"),
            (new IAPPurchaseData(), "0A003200"),
            (new ShopItemTO(), "10002000"),
            (new AttributionProfileTO(), "08061200"),
            (new CardRewardTO(), "080C12021000"),
            (new CurrencyRewardTO { Source = RewardSource.IAP }, "08021200180D"),
            (new UnlimitedPlayRewardTO(), "080312020800"),
            (new CurrencyTransactionStepTO { currency_id = 3, amountBefore = 100, amountGained = -50, uid = 7 }, "080612060803106418631807"),
            (new FeaturedSongTransactionStepTO { reward_id = [5, 7] }, "080B120410051007"),
            (new SongsDisabledTransactionStepTO { songs_id = [5, 7] }, "081C12040A020507"),
            (new CosmeticRemovedTransactionStepTO { cosmeticId = 12, cosmeticType = CosmeticType.TrackSkin }, "081B1204080C1004"),
            (new LiveOpsLeaderboardEventTO
            {
                leaderboardSegmentIndex = -1, gachaData = new(), playerStatus = new(), extraTurnVideoAdCounterState = new(),
                videoAdForTokenCounterState = new(),
            }, "0803120C680172007A008201008A0100"),
        ];
        // In the currency step, 08 06 gives the kind and 12 06 opens a message of six bytes: 08 03
        // is the currency, 10 64 the 100, and 18 63 the -50, as signed amounts like this one are
        // stored in zigzag form (2 * 50 - 1 = 99). The uid of the base record follows as 18 07.
        // Lists of ids come in two forms: packed behind one length, as in 0A 02 07 09, or with a
        // tag for each item, as in 10 07 10 09. CaseSettings uses both.
        Assert.All(forms, static form => Assert.Equal(form.Bytes, Convert.ToHexString(form.Record.ToBytes())));
    }

    [Fact]
    public void A_saved_analytics_attribute_has_a_field_for_every_kind_of_value()
    {
        Assert.Equal("080312001A002200280030003A00", Convert.ToHexString(new AnalyticsEventDynamicTO().ToBytes()));
        // 10,000 ticks are a millisecond, so -19,999 ticks are -1.9999 ms. The fraction is cut off
        // towards zero, which gives -1, not -2.
        var report = new AnalyticsEventDynamicTO { event_type = "e" }.Add("a", 2.5f).Add("b", TimeSpan.FromTicks(-19_999));
        var attributes = Assert.IsType<AnalyticsEventDynamicTO>(ProtoItem.FromBytes<AnalyticsEventBaseTO>(report.ToBytes())).attributes;
        // Fields for the other kinds of value are written as zeros. The value itself is 25 00 00
        // 20 40, the float 2.5 in field 4 with its lowest byte first.
        Assert.Equal("0A016112001802250000204028003000380041000000000000000048005000", Convert.ToHexString(attributes[0].ToBytes()));
        Assert.Equal((AnalyticAttributeType.Duration, -1), (attributes[1].attributeType, attributes[1].attributeDurationMsecs));
    }

    [Fact]
    public void Each_polymorphic_record_is_read_back_as_its_own_type()
    {
        // DeclaredOnly leaves out types that merely inherit the id. Each message is read as the
        // base type, so only the id in the bytes can lead back to the right type.
        foreach (var type in records.Where(
            type => type.GetField("_PolymorphicId", BindingFlags.Public | BindingFlags.Static | BindingFlags.DeclaredOnly) != null))
            Assert.IsType(type, ProtoItem.FromBytes(Fill(type, 0).ToBytes(), type.BaseType!));
    }

    [Fact]
    public void Empty_ids_are_not_written_and_unexpected_packed_lists_are_refused()
    {
        // 0A 00 is an empty first field. Of the three dependencies, only "a" and "b" follow; the
        // empty one leaves no tag.
        Assert.Equal("0A00120161120162", Convert.ToHexString(new VantorAssetBundle { Dependencies_id = ["a", "", "b"] }.ToBytes()));
        Assert.Equal([7u, 9u], ProtoItem.FromBytes<LiveOpsEmojiSettings>([0x10, 7, 0x10, 9]).emojisToDisplayInCollection_id);
        // The same two ids as above, but packed behind one length, which this field doesn't
        // accept.
        Assert.Throws<InvalidDataException>(static () => ProtoItem.FromBytes<LiveOpsEmojiSettings>([0x12, 2, 7, 9]));
    }

    [Fact]
    public void A_transaction_step_of_an_unknown_kind_is_preserved_when_read_and_copied()
    {
        TransactionTO transaction = new() { steps = [new UnknownBaseTransactionStepTO { uid = 7 }] };
        var read = ProtoItem.FromBytes<TransactionTO>(transaction.ToBytes());
        // The kind 0 and its empty message are kept together with the uid, so the step isn't
        // dropped from the list.
        Assert.Equal("080012001807", Convert.ToHexString(Assert.IsType<UnknownBaseTransactionStepTO>(read.steps[0]).ToBytes()));
        Assert.IsType<UnknownBaseTransactionStepTO>(read.DeepCopy() is TransactionTO copy ? copy.steps[0] : null);
    }

    [Fact]
    public void A_derived_record_writes_its_own_fields_into_a_nested_message()
    {
        // The message text is inside field 2, while the id and the time of the base record come
        // after it as fields 3 and 4.
        Assert.Equal(
            "080212040A0268691A01612005",
            Convert.ToHexString(new SystemMessage { id = "a", timestampMsecs = 5, message = "hi" }.ToBytes()));
        Assert.Equal("0864120E1A002000280030003A0040004A00",
            Convert.ToHexString(new Kestrine.Model.Analytics.NotificationClick().ToBytes()));
        // The class writes kind 0x64, which is 100. Kind 99 is refused, and the error names it.
        Assert.Contains("99", Assert.Throws<InvalidDataException>(
            static () => ProtoItem.FromBytes<Kestrine.Model.Analytics.NotificationClick>([0x08, 99])).Message);
        Assert.Throws<InvalidDataException>(static () => ProtoItem.FromBytes<Kestrine.Model.Accounts.AccountUpdate>([0x18, 1]));
    }

    /// <summary>
    /// A field without the attribute counts as stored, because null differs from true. Only the
    /// Never flag excludes a field.
    /// </summary>
    static IEnumerable<FieldInfo> Stored(Type type) =>
        type.GetFields().Where(field => !field.IsStatic && field.GetCustomAttribute<FAttribute>()?.How.HasFlag(Never) != true);

    /// <summary>
    /// Creates a record and sets each stored field. Where Value returns null, the field keeps what
    /// the constructor gave it.
    /// </summary>
    static ProtoItem Fill(Type type, int depth)
    {
        var record = (ProtoItem)Activator.CreateInstance(type)!;
        foreach (var field in Stored(type))
            if (Value(field.FieldType, depth) is { } value)
                field.SetValue(record, value);
        return record;
    }

    /// <summary>
    /// Returns a value that isn't the type's default. Records are nested at most two levels deep, since some contain themselves.
    /// </summary>
    static object? Value(Type type, int depth)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        // The values are sorted by unsigned size, so the last one is zero only if the enum has no
        // other value.
        if (type.IsEnum) return Enum.GetValues(type).Cast<object>().Last();
        if (type == typeof(string)) return "text";
        if (type == typeof(bool)) return true;
        if (type == typeof(byte[])) return new byte[] { 7 };
        if (type.IsPrimitive) return Convert.ChangeType(7, type);
        // At depth 2 a record gets no further records, which ends the recursion.
        if (type.IsAssignableTo(typeof(ProtoItem)))
            return depth < 2 && !type.IsAssignableTo(typeof(TesselDatabase)) ? Fill(type, depth + 1) : null;
        if (!type.IsAssignableTo(typeof(IList))) return null;
        var element = type.GetElementType() ?? type.GetGenericArguments()[0];
        // A list isn't a level of its own, so the depth stays the same; a record inside it adds
        // one.
        var item = Value(element, depth);
        // If no item can be made, the list is empty instead of holding null.
        var items = Array.CreateInstance(element, item is null ? 0 : 1);
        if (item is not null)
            items.SetValue(item, 0);
        // The variable has the type Array, so it is passed as one argument to the list's
        // constructor and not spread over several.
        return type.IsArray ? items : Activator.CreateInstance(type, items);
    }

    /// <summary>
    /// Records are compared by their bytes, and lists item by item after their counts, since Zip
    /// stops at the shorter list. The last case compares references, so null equals only null.
    /// </summary>
    static bool Same(object? one, object? other) => (one, other) switch
    {
        (ProtoItem a, ProtoItem b) => a.ToBytes().AsSpan().SequenceEqual(b.ToBytes()),
        (string or System.ValueType, _) => one.Equals(other),
        (IList a, IList b) => a.Count == b.Count && a.Cast<object>().Zip(b.Cast<object>()).All(pair => Same(pair.First, pair.Second)),
        _ => one == other,
    };
}
