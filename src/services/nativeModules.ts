import { cloudHosts } from '@/platform/configuration';
import { fileStore } from '@/platform/fileStore';
import type { FormFile } from '@/platform/fileStore.types';
import {
  decryptPDF,
  discardCopy,
  generateThumbnail,
  isPDFRequiredPassword,
  loadDocumentImage,
  prepareUpload,
  recoverPDFFile,
} from '@/platform/pdfEngine';

/** The app's own file tools under the names by which every feature knows them. */

export const ThumbnailGenerator = { generate: generateThumbnail };

export const DecryptPDF = { isPDFRequiredPassword, decryptPDF, discardCopy, loadDocumentImage };

/** Answers the path of the PDF to upload. */
export const InitWithLinearized = { create: prepareUpload };

export const PDFRecoveryService = { recoverPDFFile };

export const ShareExtensionManager = {
  /** Takes the app's own copy of a file that came from outside. */
  copyFileSystemToLocal: (source: string, destination: string) => fileStore.copy(source, destination),
};

interface DriveUpload {
  file: FormFile;
  fileId: string;
  accessToken: string;
}

export const GoogleDriveNativeService = {
  /** Writes the local file's content over the one in the drive. Answers which version that has made. */
  async syncGoogleDriveFile({ file, fileId, accessToken }: DriveUpload) {
    const address = `${cloudHosts.google}/upload/drive/v3/files/${encodeURIComponent(fileId)}?uploadType=media&fields=md5Checksum`;
    const headers = { Authorization: `Bearer ${accessToken}`, 'Content-Type': file.type };
    const { status, body } = await fileStore.putFile(address, file.uri, headers, { method: 'PATCH' });
    if (status < 200 || status > 299) {
      // Who writes too much or has no room left is refused like somebody without the right to.
      const isLimit = status === 403 && /(limit|quota)exceeded/i.test(body);
      throw Object.assign(new Error('Google Drive refused the file'), { code: isLimit ? 429 : status });
    }
    return (JSON.parse(body) as { md5Checksum: string }).md5Checksum;
  },
};
