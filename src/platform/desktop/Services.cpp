/*
 * Makes the desktop forms of the game's services when Services is constructed.
 */
#include "platform/Services.h"

#include "platform/desktop/Forms.h"

// DesktopSignIn also stores its player under the name given here, so a changed name loses who was
// signed in.
Services::Services()
    : googlePlay(MakeSignIn("Google Play Games")),
      facebook(MakeSignIn("Facebook")),
      gameCenter(MakeSignIn("Game Center")),
      apple(MakeSignIn("Apple")),
      store(MakeStore()),
      adverts(MakeAdverts()),
      pushMessages(MakePushMessages()),
      analytics(MakeAnalytics()),
      attribution(MakeAttribution()),
      crashReports(MakeCrashReports()),
      review(MakeReview()) {}
