// Opens the terms of service and the privacy policy in the browser.
#pragma once

void goToTerms();
void goToPrivacy();
