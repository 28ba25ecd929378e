namespace Kestrine.Rules.Cosmetics;

// The configuration doesn't know removed cosmetics any more, so only their ids are left.
public readonly record struct EmojiRemovedEvent(uint EmojiTemplateId);
public readonly record struct CallingCardRemovedEvent(uint CallingCardTemplateId);
public readonly record struct TrackSkinRemovedEvent(uint TrackSkinTemplateId);
public readonly record struct ProfileIconRemovedEvent(uint ProfileIconTemplateId);
public readonly record struct CosmeticRemovalCompensationEvent(
    uint RemovedCosmeticId, CosmeticType RemovedCosmeticType, CosmeticGachaBoxRewardTemplate? CompensationCosmeticGachaBox,
    Dictionary<CurrencyDefinition, BalanceChange> BalanceChanges);
