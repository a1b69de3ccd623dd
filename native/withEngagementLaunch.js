const { withAppDelegate, withInfoPlist } = require('expo/config-plugins');

const sceneDelegate = `
import braze_react_native_sdk

@objc(SceneDelegate)
class SceneDelegate: ExpoAppSceneDelegate {
  override func scene(
    _ scene: UIScene,
    willConnectTo session: UISceneSession,
    options connectionOptions: UIScene.ConnectionOptions
  ) {
    if let message = connectionOptions.notificationResponse?.notification.request.content.userInfo {
      let key = UIApplication.LaunchOptionsKey.remoteNotification.rawValue
      BrazeReactUtils.sharedInstance().populateInitialPayload(fromLaunchOptions: [key: message])
    }
    super.scene(scene, willConnectTo: session, options: connectionOptions)
  }
}
`;

/**
 * Hands Braze the push message that started the app on iOS. Braze expects it in the launch options, but iOS passes it
 * only to the scene.
 *
 * @type {import('expo/config-plugins').ConfigPlugin}
 */
module.exports = (config) => {
  const withClass = withAppDelegate(config, (project) => {
    if (!project.modResults.contents.includes(sceneDelegate)) project.modResults.contents += sceneDelegate;
    return project;
  });
  return withInfoPlist(withClass, (project) => {
    const { UISceneConfigurations: scenes } = project.modResults.UIApplicationSceneManifest;
    scenes.UIWindowSceneSessionRoleApplication[0].UISceneDelegateClassName = 'SceneDelegate';
    return project;
  });
};
