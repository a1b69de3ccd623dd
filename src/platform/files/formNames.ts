interface FormPart {
  name?: string;
  fieldName: string;
  headers: Record<string, string>;
}

const forms = FormData.prototype as unknown as { getParts?: () => FormPart[] };
const { getParts } = forms;

const quote = (name: string) => name.replace(/["\r\n]/g, encodeURIComponent);

/**
 * React Native URL-encodes file names in form data, and the service would call a document "Apartment%20Lease". Sends
 * them the way browsers do.
 */
if (getParts) {
  forms.getParts = function () {
    return getParts.call(this).map((part) => {
      if (part.name === undefined) return part;
      const disposition = `form-data; name="${part.fieldName}"; filename="${quote(part.name)}"`;
      return { ...part, headers: { ...part.headers, 'content-disposition': disposition } };
    });
  };
}
