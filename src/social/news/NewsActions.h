// Where the button of an announcement leads.
#pragma once

#include "NewsRecords.h"
#include "core/Words.h"

void followNews(const NewsItem& item, Alive::Token board);  // an action that is not known does nothing
