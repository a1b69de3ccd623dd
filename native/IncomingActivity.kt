package com.tavix.mobile

import android.content.Intent
import android.net.Uri
import android.os.Bundle
import com.facebook.react.ReactActivity

/** Converts files that other apps open or share with this one to share intents, and handles each intent only once. */
abstract class IncomingActivity : ReactActivity() {
  override fun onCreate(savedInstanceState: Bundle?) {
    // When the app is reopened from the list of recent apps, Android sends the original intent again.
    val isReopened = savedInstanceState != null || intent.flags and Intent.FLAG_ACTIVITY_LAUNCHED_FROM_HISTORY != 0
    // Delete photos from an earlier session that ended before the app could read them.
    if (savedInstanceState == null) getExternalFilesDir(null)?.listFiles()?.forEach { it.deleteRecursively() }
    intent = if (isReopened) Intent(Intent.ACTION_MAIN) else asShared(intent)
    super.onCreate(null)
  }

  override fun onNewIntent(intent: Intent) {
    val incoming = asShared(intent)
    super.onNewIntent(incoming)
    // If Android has killed the app in the background, its JavaScript starts only now and reads this intent later.
    val isShared = incoming.action == Intent.ACTION_SEND
    setIntent(if (isShared) Intent(Intent.ACTION_VIEW, Uri.parse("tavix://expo-sharing")) else incoming)
  }

  /** Keeps the open document. By default, Android finishes activities that a link or notification has started. */
  override fun invokeDefaultOnBackPressed() {
    moveTaskToBack(true)
  }

  /** Treats an opened file like a shared one, because only shared files keep their name. */
  private fun asShared(intent: Intent): Intent {
    val file = intent.data
    // Reject file URIs: another app could use them to access this app's private files.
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
