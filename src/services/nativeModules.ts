import { fileStore } from '@/platform/files/fileStore';
import type { FormFile } from '@/platform/files/fileStore.types';
import { cloudHosts } from '@/platform/settings/configuration';
import {
  decryptPDF,
  discardCopy,
  generateThumbnail,
  isPDFRequiredPassword,
  loadDocumentImage,
  prepareUpload,
  recoverPDFFile,
} from '@/platform/webViews/pdfEngine';

/** File operations, under the names that the features use. */

export const ThumbnailGenerator = { generate: generateThumbnail };

export const DecryptPDF = { isPDFRequiredPassword, decryptPDF, discardCopy, loadDocumentImage };

/** Resolves to the path of the PDF to upload. */
export const InitWithLinearized = { create: prepareUpload };

export const PDFRecoveryService = { recoverPDFFile };

export const ShareExtensionManager = {
  /** Copies a file received from another app into the app's own storage. */
  copyFileSystemToLocal: (source: string, destination: string) => fileStore.copy(source, destination),
};

interface DriveUpload {
  file: FormFile;
  fileId: string;
  accessToken: string;
}

export const GoogleDriveNativeService = {
  /** Replaces the file's content in Google Drive. Resolves to the checksum of the new version. */
  async syncGoogleDriveFile({ file, fileId, accessToken }: DriveUpload) {
    const url = `${cloudHosts.google}/upload/drive/v3/files/${encodeURIComponent(fileId)}?uploadType=media&fields=md5Checksum`;
    const headers = { Authorization: `Bearer ${accessToken}`, 'Content-Type': file.type };
    const { status, body } = await fileStore.putFile(url, file.uri, headers, { method: 'PATCH' });
    if (status < 200 || status > 299) {
      // Google also sends 403 for exceeded limits and quotas. Use 429, to tell them from missing permission.
      const isLimit = status === 403 && /(limit|quota)exceeded/i.test(body);
      throw Object.assign(new Error('Google Drive refused the file'), { code: isLimit ? 429 : status });
    }
    return (JSON.parse(body) as { md5Checksum: string }).md5Checksum;
  },
};
