package com.tavix.mobile

import android.content.Intent
import android.net.Uri
import android.os.Bundle
import com.facebook.react.ReactActivity

/** What other apps open or share with this one reaches it by one road, and once. */
abstract class IncomingActivity : ReactActivity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    // Opened anew from the list of recent apps, Android hands over again what started the app before.
    val isReopened = savedInstanceState != null || intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    // What was photographed for a page that ended before it could read it.
    if (savedInstanceState == null) getExternalFilesDir(null)?.listFiles()?.forEach { it.deleteRecursively() }
    intent = if (isReopened) Intent(Intent.ACTION_MAIN) else asShared(intent)
    super.onCreate(null)
  }

  override fun onNewIntent(intent: Intent) {
    val incoming = asShared(intent)
    super.onNewIntent(incoming)
    // Android may have ended the app in the background: its scripts are only starting then, and ask for this later.
    val isShared = incoming.action == Intent.ACTION_SEND
    setIntent(if (isShared) Intent(Intent.ACTION_VIEW, Uri.parse("tavix://expo-sharing")) else incoming)
  }

  /** The app keeps running, with all that is open: Android would end an activity that a link or a notification started. */
  override fun invokeDefaultOnBackPressed() {
    moveTaskToBack(true)
  }

  /** A shared file keeps its name. Of one that is opened the app would only learn a number. */
  private fun asShared(intent: Intent): Intent {
    val file = intent.data
    // Another app could name this one's own files by their paths.
    if ((sharedFiles(intent) + file).any { it?.scheme == "file" }) return Intent(Intent.ACTION_MAIN)
    if (intent.action != Intent.ACTION_VIEW || file?.scheme != "content") return intent
    return Intent(Intent.ACTION_SEND).setType(intent.resolveType(this)).putExtra(Intent.EXTRA_STREAM, file)
  }

  @Suppress("DEPRECATION")
  private fun sharedFiles(intent: Intent): List<Uri> {
    val shared = intent.extras?.get(Intent.EXTRA_STREAM)
    return (shared as? List<*> ?: listOf(shared)).filterIsInstance<Uri>()
  }
}
