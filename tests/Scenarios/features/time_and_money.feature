Test Scenario: "Rich"
  Given default start
  When set currency "gems" to 500
  And define [gems] from actual currency "gems"
  Then test [gems] is 500
  When set currency "coins" to 40
  And set currency "coins" to 20
  And define [coins] from actual currency "coins"
  Then test [coins] is 20
  And skip 2 hours
  And test ".../Nowhere" is not active >> "It found what isn't there"
