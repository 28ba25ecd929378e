Testrun Config: "first-hour"
Tags @first-hour
