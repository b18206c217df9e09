import DOMPurify from 'dompurify';
import { type CSSProperties, type MouseEvent, useMemo } from 'react';
import { openLink } from '../links/openLink';
import './controls.css';

const ALLOWED = {
  ALLOWED_TAGS: 'a b blockquote br div em h1 h2 h3 h4 h5 h6 hr i img li ol p span strong u ul'.split(' '),
  ALLOWED_ATTR: ['href', 'src', 'alt'],
  ALLOWED_URI_REGEXP: /^(?:https?|mailto):/i,
  ADD_URI_SAFE_ATTR: ['alt'],
  ALLOW_ARIA_ATTR: false,
  ALLOW_DATA_ATTR: false,
};

function openOutside(event: MouseEvent): void {
  const link = event.target instanceof Element ? event.target.closest('a') : null;
  if (!link) return;
  event.preventDefault();
  openLink(link.href);
}

/** Shows HTML that a server delivered. It keeps no script, style or form, and its links open outside the application. */
export function HtmlText({ html, style }: { readonly html: string; readonly style?: CSSProperties }) {
  const markup = useMemo(() => ({ __html: DOMPurify.sanitize(html, ALLOWED) }), [html]);
  return <div className="html-text" style={style} onClick={openOutside} dangerouslySetInnerHTML={markup} />;
}
